import { CloseIcon } from '../display/icons.ts';
import { IconButton, type IconButtonProps } from './icon-button.tsx';

/** The cross in the corner of a dialog, a panel or a banner: `<CloseButton onClick={onClose} />` */
export function CloseButton({ label = '关闭', ...button }: Partial<Omit<IconButtonProps, 'children' | 'tip'>>) {
  return (
    <IconButton {...button} label={label} tip={false}>
      <CloseIcon />
    </IconButton>
  );
}
