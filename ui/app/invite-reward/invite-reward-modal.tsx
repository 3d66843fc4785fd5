import { PlainDialog } from '../../kit/plain-dialog.tsx';

export interface InviteRewardModalProps {
  open: boolean;
  onClose: () => void;
}

export function InviteRewardModal({ open, onClose }: InviteRewardModalProps) {
  return open ? <PlainDialog title="邀请有礼" onClose={onClose} /> : null;
}
