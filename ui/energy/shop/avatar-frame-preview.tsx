/*
 * Lays a decorative frame over a round avatar inside a square of the given size. In `hover` mode a
 * placeholder letter covers the face area and swaps with the avatar by opacity, which needs an
 * ancestor with the `group` class.
 */
import { classes } from '../../kit/classes.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { DEFAULT_USER_AVATAR } from '../../service/pictures/cdn-url.ts';

interface AvatarFramePreviewProps {
  frame: string;
  avatar: string;
  size: number;
  /** With `hover` the avatar shows only while the pointer is over the surrounding `group`. */
  mode: 'hover' | 'always';
  className?: string;
}

/**
 * 21% + 58% + 21% = 100%, so the face is centred. The letter and the avatar share this box, so
 * they cross-fade in place.
 */
const FACE = 'absolute top-[21%] left-[21%] size-[58%] rounded-full transition-opacity duration-200';

export function AvatarFramePreview({ frame, avatar, size, mode, className }: AvatarFramePreviewProps) {
  return (
    <span aria-hidden="true" style={{ width: size, height: size }} className={classes('relative block', className)}>
      {mode === 'hover' && (
        <span
          className={`${FACE} grid place-items-center bg-window pb-1 text-hero font-bold text-faint group-hover:opacity-0`}
        >
          z
        </span>
      )}
      <Picture
        src={avatar}
        fallback={DEFAULT_USER_AVATAR}
        className={`${FACE} object-cover ${mode === 'hover' ? 'opacity-0 group-hover:opacity-100' : ''}`}
      />
      <Picture src={frame} className="relative size-full object-contain" />
    </span>
  );
}
