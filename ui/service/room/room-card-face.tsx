import { Button } from '../../kit/controls/button.tsx';
import { ArrowRightIcon, CrownIcon, LockIcon, TrophyIcon, UserIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import { isText, listOf, recordsOf, trimmedText } from '../../kit/record.ts';
import { AvatarStack } from '../people/avatar-stack.tsx';
import { UserAvatar } from '../people/user-avatar.tsx';
import { cdnUrl } from '../pictures/cdn-url.ts';
import type { TeamRoom } from './team-room.ts';

interface RoomCardFaceProps {
  room: TeamRoom;
  joinText: string;
  /** The button's accessible name. */
  joinLabel: string;
  hasTrophy: (tag: string) => boolean;
  /** The button is busy while the returned promise is pending. */
  onJoin: (room: TeamRoom) => unknown;
}

/** A team-up room as the lobby and the recruit hall show it, 214 px high. */
export function RoomCardFace({ room, joinText, joinLabel, hasTrophy, onJoin }: RoomCardFaceProps) {
  const name = room.room_name || '开黑房';
  const tags = [...new Set(listOf(room.tags).filter(isText))].slice(0, 3);
  const description = trimmedText(room.description);
  return (
    <article
      aria-label={name}
      className="group flex h-53.5 flex-col overflow-hidden rounded-m bg-raised transition-transform duration-200 nth-[n+9]:[content-visibility:auto] hover:-translate-y-0.5"
    >
      <div className="relative h-19.5 shrink-0 overflow-hidden bg-window">
        <Picture
          src={cdnUrl(room.game_cover_url)}
          fallback={null}
          className="size-full object-cover opacity-68 transition duration-300 group-hover:scale-104 group-hover:opacity-82"
        />
        <div className="absolute inset-0 bg-linear-to-r from-accent/10 to-50%" />
        <div className="absolute inset-0 bg-linear-to-t from-raised via-raised/20 to-transparent" />
        {room.game && (
          <Tag className="absolute top-2.5 left-3 h-5 max-w-[calc(100%-24px)] bg-black/55 text-white">
            <span className="truncate">{room.game}</span>
          </Tag>
        )}
      </div>
      <div className="relative -mt-4 flex items-center gap-2.5 px-3">
        <UserAvatar avatar={room.owner_avatar} className="size-9 rounded-full ring-2 ring-raised" />
        <div className="min-w-0">
          <h3 className="flex items-center gap-1 font-semibold">
            <span className="truncate">{name}</span>
            {room.is_private && <LockIcon className="size-3.5 text-faint" />}
          </h3>
          <p className="flex items-center gap-1 text-hint text-faint">
            <CrownIcon className="size-3" />
            <span className="truncate">{room.owner_nickname}</span>
          </p>
        </div>
      </div>
      <div className="mx-3 mt-2.5 flex gap-1.5">
        {tags.length === 0 && <Tag>组队中</Tag>}
        {tags.map((tag) => (
          <Tag key={tag} tone="quiet" className="min-w-0 shrink">
            {hasTrophy(tag) && <TrophyIcon className="text-warning" />}
            <span className="truncate">{tag}</span>
          </Tag>
        ))}
      </div>
      <p className={`mt-2 truncate px-3 text-hint ${description ? 'text-muted' : 'text-faint'}`}>
        {description || '等人上车，语音开黑中'}
      </p>
      <footer className="mx-3 mt-auto flex h-12 shrink-0 items-center gap-2 border-line border-t">
        <AvatarStack people={recordsOf(room.members).slice(0, 3)} />
        <span className="flex grow items-center gap-0.5 text-hint text-muted tabular-nums">
          <UserIcon className="size-3.5" />
          {room.current_players ?? 0}/{room.max_players ?? 5}
        </span>
        <Button
          size="s"
          aria-label={joinLabel}
          onClick={() => onJoin(room)}
          className="pr-2 group-hover:translate-x-0.5 group-hover:bg-accent group-hover:text-on-accent"
        >
          {joinText}
          <ArrowRightIcon className="size-3.5" />
        </Button>
      </footer>
    </article>
  );
}
