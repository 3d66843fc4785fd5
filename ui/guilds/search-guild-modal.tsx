/*
 * Mounts a titled dialog only while open, so closing discards any state inside it.
 */
import { PlainDialog } from '../kit/plain-dialog.tsx';

export interface SearchGuildModalProps {
  open: boolean;
  onClose: () => void;
}

export function SearchGuildModal({ open, onClose }: SearchGuildModalProps) {
  return open ? <PlainDialog title="搜索社区" onClose={onClose} /> : null;
}
