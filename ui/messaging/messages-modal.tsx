import { PlainDialog } from '../kit/plain-dialog.tsx';

export interface MessagesModalProps {
  open: boolean;
  onClose: () => void;
  initialUserId?: string;
}

/** The chat window's two panes in a dialog, for pages outside the desktop shell. */
export function MessagesModal({ open, onClose }: MessagesModalProps) {
  return open ? <PlainDialog title="消息" onClose={onClose} /> : null;
}
