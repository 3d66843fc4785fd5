import { classes } from '../../kit/classes.ts';
import { IconButton, type IconButtonProps } from '../../kit/controls/icon-button.tsx';

/** A button over a tile's picture; its clicks don't propagate to the tile. */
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
