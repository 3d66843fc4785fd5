import type { CSSProperties } from 'react';
import { Picture } from '../../kit/display/picture.tsx';
import { avatarUrl, DEFAULT_USER_AVATAR } from '../pictures/cdn-url.ts';
import { useUserAvatarFrame } from './avatar-frames.ts';

interface UserAvatarProps {
  /** The user whose avatar frame is shown. */
  userId?: string | number | null;
  /** An object key or a URL; defaults to the built-in picture. */
  avatar?: string | null;
  alt?: string;
  /** The avatar's size and position: `size-10`. */
  className?: string;
  imageClassName?: string;
  style?: CSSProperties;
  showFrame?: boolean;
  /** Use `eager` in virtualised lists, so that a cached picture is painted with its row. */
  loading?: 'eager' | 'lazy';
}

/** `<UserAvatar userId={friend.user_id} avatar={friend.avatar} className="size-10" />` */
export function UserAvatar({
  userId,
  avatar,
  alt = '',
  className = '',
  imageClassName = '',
  style,
  showFrame = true,
  loading = 'lazy',
}: UserAvatarProps) {
  const frame = useUserAvatarFrame(showFrame ? userId : undefined);
  return (
    <span data-user-avatar="" style={style} className={`relative block shrink-0 ${className}`}>
      <Picture
        src={avatarUrl(avatar)}
        alt={alt}
        loading={loading}
        fallback={DEFAULT_USER_AVATAR}
        className={`size-full rounded-full object-cover ${imageClassName}`}
      />
      {frame && (
        <Picture
          src={frame}
          loading={loading}
          fallback={null}
          aria-hidden="true"
          // Frame images are designed for an avatar of 58 % of their width.
          className="pointer-events-none absolute top-1/2 left-1/2 size-[172.414%] max-w-none -translate-1/2 object-contain"
        />
      )}
    </span>
  );
}
