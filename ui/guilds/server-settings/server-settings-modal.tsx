import { PlainDialog } from '../../kit/layers/plain-dialog.tsx';

export interface ServerSettingsModalProps {
  open: boolean;
  onClose: () => void;
  guildId: string;
  isOwner: boolean;
  myPermissions?: number;
  /** The guild was dissolved. */
  onDeleted: () => void;
}

export function ServerSettingsModal({ open, onClose }: ServerSettingsModalProps) {
  return open ? <PlainDialog title="服务器设置" onClose={onClose} /> : null;
}
