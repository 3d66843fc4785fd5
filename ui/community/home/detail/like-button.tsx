/*
 * Renders a toggle button with a heart that is filled when liked; the count is added to the label
 * only above zero, so 3 likes read "点赞 3".
 */
import { Button, type ButtonProps } from '../../../kit/controls/button.tsx';
import { HeartIcon } from '../../../kit/display/icons.ts';
import type { Likes } from '../../../service/guild/guild-posts.ts';

export function LikeButton({ likes: { liked, likes }, children, ...button }: ButtonProps & { likes: Likes }) {
  return (
    <Button {...button} aria-pressed={liked}>
      <HeartIcon className={liked ? 'fill-current text-danger-text' : ''} />
      {likes > 0 ? `${children} ${likes}` : children}
    </Button>
  );
}
