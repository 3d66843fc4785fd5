import { PlainDialog } from '../../kit/layers/plain-dialog.tsx';
import type { InviteTarget } from '../../service/guild/guild-invite.ts';

export interface InviteShareModalProps extends InviteTarget {
  open: boolean;
  onClose: () => void;
}

export function InviteShareModal({ open, onClose }: InviteShareModalProps) {
  return open ? <PlainDialog title="邀请好友" onClose={onClose} /> : null;
}
