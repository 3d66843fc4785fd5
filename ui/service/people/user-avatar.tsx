import type { CSSProperties } from 'react';
import { Picture } from '../../kit/display/picture.tsx';
import { avatarUrl, DEFAULT_USER_AVATAR } from '../pictures/cdn-url.ts';
import { useUserAvatarFrame } from './avatar-frames.ts';

export interface UserAvatarProps {
  /** Whose frame is drawn around it. */
  userId?: string | number | null;
  /** An object key or an address; without one the built-in picture. */
  avatar?: string | null;
  alt?: string;
  /** Its size, and its place: `size-10`. */
  className?: string;
  imageClassName?: string;
  style?: CSSProperties;
  showFrame?: boolean;
  /** `eager` in lists that draw only what is in sight: a cached picture is then painted with its row. */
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
          // A frame's picture is drawn for an avatar of 58 % of its side.
          className="pointer-events-none absolute top-1/2 left-1/2 size-[172.414%] max-w-none -translate-1/2 object-contain"
        />
      )}
    </span>
  );
}
