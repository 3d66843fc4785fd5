import { PlainDialog } from '../kit/layers/plain-dialog.tsx';
import type { SidebarChannel } from './channel-tree.ts';

export interface CreateChannelModalProps {
  open: boolean;
  onClose: () => void;
  guildId: string;
  /** The category in which the channel is made; without one the dialog lets choose among `categories`. */
  categoryId?: string;
  categories?: readonly { value: string; label: string }[];
  onSuccess: (channel: SidebarChannel) => void;
}

export function CreateChannelModal({ open, onClose }: CreateChannelModalProps) {
  return open ? <PlainDialog title="创建频道" onClose={onClose} /> : null;
}
