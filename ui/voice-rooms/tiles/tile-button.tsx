import { classes } from '../../kit/classes.ts';
import { IconButton, type IconButtonProps } from '../../kit/controls/icon-button.tsx';

/** A button that lies on a tile's picture and keeps its clicks from the tile. */
export function TileButton({ onClick, className, ...button }: IconButtonProps) {
  return (
    <IconButton
      {...button}
      onClick={(event) => {
        event.stopPropagation();
        onClick?.(event);
      }}
      className={classes('bg-black/55 text-text', className)}
    />
  );
}
