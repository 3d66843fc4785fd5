/*
 * Fills the main block of the lobby with whatever there is to offer: open rooms, else communities,
 * else an invitation to create a room. The rooms are polled every five seconds, even in a
 * background tab. The number of rooms, together with what was shown before for the same game,
 * decides between rooms and communities, and the returns below are tried in that order of
 * preference.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Picture } from '../../kit/display/picture.tsx';
import { Skeleton } from '../../kit/display/skeleton.tsx';
import { recordsOf } from '../../kit/record.ts';
import { openRoomsQuery } from '../../service/first-screen.ts';
import type { Game } from '../../service/game.ts';
import type { ListedGuild } from '../../service/guild/guild.ts';
import type { TeamRoom } from '../../service/room/team-room.ts';
import { COMMUNITY_GRID, FeaturedCommunityCard } from '../cards/featured-community-card.tsx';
import { LobbyRoomCard } from '../cards/lobby-room-card.tsx';
import { showsRooms } from './lobby-order.ts';

interface LobbyRoomsProps {
  /** Undefined means all games. */
  game: Game | undefined;
  /**
   * Also sets how many items are drawn: four columns give eight skeletons, or at most eight
   * communities.
   */
  columns: number;
  /** Shown while there are too few rooms. */
  communities: readonly ListedGuild[];
  onJoin: (room: TeamRoom) => Promise<void>;
  onEnter: (guild: ListedGuild) => void;
  /** Missing while there is no game to create a room for. */
  onCreate?: () => void;
}

export function LobbyRooms({ game, columns, communities, onJoin, onEnter, onCreate }: LobbyRoomsProps) {
  // Not `isPending`, which after a failure turns true again with every poll.
  const { data, isFetched } = useQuery({
    ...openRoomsQuery(game?.name),
    refetchInterval: 5000,
    refetchIntervalInBackground: true,
  });
  // If the first request fails, this is empty and `isFetched` is true, so the skeletons still give
  // way to the fallbacks.
  const rooms = recordsOf(data?.data);
  const filter = game ? String(game.id) : 'all';
  // Remembered per game, so that one game's room count doesn't shift another's threshold. With
  // seven rooms, a game that showed rooms before keeps them, while a newly chosen one shows
  // communities.
  const [wasShown, setWasShown] = useState<Record<string, boolean>>({});
  const shown = showsRooms(rooms.length, wasShown[filter]);
  // Setting state while rendering makes React render again at once. The comparison ends that after
  // one round, and `?? false` avoids a pointless write for a game not seen yet.
  if (shown !== (wasShown[filter] ?? false)) setWasShown({ ...wasShown, [filter]: shown });

  // Without a minimum: the last column that fits only without a scroll bar would stick out.
  const grid = { className: 'grid gap-3', style: { gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` } };
  if (!isFetched) {
    return (
      <div role="status" aria-label="正在加载房间" {...grid}>
        {[...Array(2 * columns).keys()].map((place) => (
          <Skeleton key={place} className="h-53.5 rounded-m" />
        ))}
      </div>
    );
  }
  // Without communities to fall back on, even a few rooms are better than none, so the code goes
  // on to the rooms below.
  if (!shown && communities.length > 0) {
    return (
      <div className={COMMUNITY_GRID}>
        {communities.slice(0, 2 * columns).map((guild) => (
          <FeaturedCommunityCard key={guild.id} guild={guild} onClick={onEnter} />
        ))}
      </div>
    );
  }
  if (rooms.length > 0) {
    return (
      <div {...grid}>
        {rooms.map((room, place) => (
          <LobbyRoomCard key={room.id ?? place} room={room} onJoin={onJoin} />
        ))}
      </div>
    );
  }
  // The whole panel is the button, and it is disabled while there is no `onCreate`.
  return (
    <button
      type="button"
      disabled={!onCreate}
      onClick={onCreate}
      className="flex min-h-73 w-full flex-col items-center justify-center gap-4 rounded-l border border-line border-dashed bg-panel text-lead text-muted transition-colors enabled:hover:border-accent/60 enabled:hover:text-text"
    >
      <Picture src="/images/logo-text.svg" className="h-14 opacity-16" />
      暂无房间，快来创建一个房间吧
      <Picture src="/images/slogan.svg" className="h-6 opacity-60" />
    </button>
  );
}
