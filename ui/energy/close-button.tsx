/*
 * Wraps the shared icon button as a round close button labelled 关闭, with its tip switched off.
 */
import { IconButton } from '../kit/controls/icon-button.tsx';
import { CloseIcon } from '../kit/display/icons.ts';

export function CloseButton({ onClose, className }: { onClose: () => void; className?: string }) {
  return (
    <IconButton label="关闭" tip={false} round onClick={onClose} className={className}>
      <CloseIcon />
    </IconButton>
  );
}
