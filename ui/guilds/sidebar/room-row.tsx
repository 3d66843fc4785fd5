/*
 * Draws a team-up room as one large button with its name, lock, player count and first few
 * members. It keeps no state: the armed-click store decides whether the hint for a second click is
 * open, and each click hands the whole room to the parent, which decides what it leads to.
 */
import { memo } from 'react';
import type { ArmedClick } from '../../kit/controls/behaviour/armed-click.ts';
import { LockIcon, UsersIcon } from '../../kit/display/icons.ts';
import { Tooltip } from '../../kit/layers/tooltip.tsx';
import { useStore } from '../../kit/store.ts';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import type { TeamRoom } from '../../service/room/team-room.ts';

/**
 * The number of avatars shown before the rest becomes a figure: five members give three faces and
 * +2, three members give no figure.
 */
const FACES = 3;

interface RoomRowProps {
  room: TeamRoom;
  armed: ArmedClick;
  onPress: (room: TeamRoom) => void;
}

/** An open team-up room of an official guild. */
export const RoomRow = memo(({ room, armed, onPress }: RoomRowProps) => {
  // Absent counts and members fall back to zero and an empty list, so a sparse record shows 0/0
  // and no faces. The lock appears only while a password could still matter: the room is private,
  // and the user has neither joined nor verified.
  const { id, room_name, current_players = 0, max_players = 0, is_private, verified, joined, members = [] } = room;
  const isArmed = useStore(armed, (armedId) => armedId === id);
  const players = `${current_players}/${max_players}`;
  return (
    <Tooltip label="再次点击进入房间" side="top" open={isArmed}>
      <button
        type="button"
        aria-current={joined || undefined}
        onClick={() => onPress(room)}
        className="relative grid h-14.5 w-full grid-cols-1 content-center gap-1 rounded-s px-2.5 text-left text-muted transition-colors before:absolute before:inset-y-3 before:left-0 before:hidden before:w-0.75 before:rounded-full before:bg-accent hover:bg-hover/60 hover:text-text aria-current:bg-accent-soft aria-current:text-text aria-current:before:block"
      >
        <span className="flex items-center gap-1.5">
          <span className="min-w-0 truncate">{room_name || '开黑房'}</span>
          {is_private && !joined && !verified && <LockIcon className="size-3.5" />}
          <span
            role="img"
            aria-label={`${players} 名成员`}
            className="ml-auto flex shrink-0 items-center gap-1 text-hint text-faint tabular-nums"
          >
            <UsersIcon className="size-3.5" />
            {players}
          </span>
        </span>
        <span className="flex h-5 items-center text-hint text-faint">
          {members.slice(0, FACES).map(({ user_id, avatar }) => (
            <UserAvatar key={user_id} avatar={avatar} showFrame={false} className="mr-1 size-5" />
          ))}
          {members.length > FACES && `+${members.length - FACES}`}
          {joined && <span className="ml-auto text-accent">已加入</span>}
        </span>
      </button>
    </Tooltip>
  );
});
