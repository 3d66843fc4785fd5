import type { ReactNode } from 'react';

interface AvatarRowProps {
  /** The avatar's size in pixels. The row is at least 1.6 times as high. */
  size: number;
  /** Fills the avatar's place: a `UserAvatar` of `size-full`, perhaps in a button or with a badge at its corner. */
  avatar: ReactNode;
  className?: string;
  children: ReactNode;
}

/** An avatar with content beside it, and room for a frame, which overflows the avatar on every side. */
export function AvatarRow({ size, avatar, className = '', children }: AvatarRowProps) {
  const room = Math.round(size * 0.3);
  return (
    <span className={`flex min-w-0 items-center gap-1 ${className}`}>
      <span className="relative shrink-0" style={{ width: size, height: size, margin: room }}>
        {avatar}
      </span>
      {children}
    </span>
  );
}
