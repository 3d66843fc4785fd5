/*
 * Draws one person below a voice channel, either as a loaded member with voice state or as a
 * skeleton of the same height, so the list does not shift when the real rows replace the
 * placeholders.
 */
import { memo } from 'react';
import { HeadphonesOffIcon, MicOffIcon } from '../../kit/display/icons.ts';
import { Skeleton } from '../../kit/display/skeleton.tsx';
import { UserAvatar } from '../../service/people/user-avatar.tsx';

interface MemberRowProps {
  name: string;
  avatar: string;
  /**
   * Brightens the name and rings the avatar. Of the two stacked shadows the inner one takes the
   * panel's colour and leaves a gap of 2 pixels, and the outer one shows 2 pixels beyond it. An
   * outline is added for forced colours, where shadows are not drawn.
   */
  speaking: boolean;
  muted: boolean;
  deafened: boolean;
}

/** A voice channel member, listed below the channel's row. */
export const MemberRow = memo(({ name, avatar, speaking, muted, deafened }: MemberRowProps) => (
  <div
    className={`flex h-7.5 items-center gap-2 rounded-s pr-2.5 pl-6.5 text-note ${speaking ? 'text-text' : 'text-muted hover:bg-hover/60 hover:text-text'}`}
  >
    <UserAvatar
      avatar={avatar}
      showFrame={false}
      className={`size-5.5 rounded-full ${speaking ? 'shadow-[0_0_0_2px_var(--color-panel),0_0_0_4px_var(--color-success)] forced-colors:outline-2' : ''}`}
    />
    <span className="min-w-0 grow truncate">{name}</span>
    {muted && <MicOffIcon role="img" aria-hidden={false} aria-label="已闭麦" className="size-3.5 text-faint" />}
    {deafened && (
      <HeadphonesOffIcon role="img" aria-hidden={false} aria-label="已静音" className="size-3.5 text-faint" />
    )}
  </div>
));

/** The placeholder for a member who is still loading. */
export const AwaitedMember = () => (
  <div className="flex h-7.5 items-center gap-2 pl-6.5">
    <Skeleton round className="size-5.5" />
    <Skeleton className="h-3 w-16" />
  </div>
);
