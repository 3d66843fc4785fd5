/*
 * Shows a titled dialog with no content while open, and nothing while closed.
 */
import { PlainDialog } from '../kit/layers/plain-dialog.tsx';

export interface BackpackModalProps {
  open: boolean;
  onClose: () => void;
}

export function BackpackModal({ open, onClose }: BackpackModalProps) {
  return open ? <PlainDialog title="我的背包" onClose={onClose} /> : null;
}
