/*
 * Renders the lobby page: a rail of official communities, a game filter and the rooms of the
 * chosen game. Three queries feed it; the sorted games and official guilds made from them supply
 * the filter, the rail and the options of the room dialog. The chosen game narrows the room list
 * and preselects the dialog's game and guild. Joining and creating are both given the same `enter`
 * function, so either way the user ends up in the room through one path.
 */
import { useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { PlusIcon } from '../../kit/display/icons.ts';
import { ErrorBoundary } from '../../kit/error-boundary.tsx';
import { useElementSize } from '../../kit/hooks/use-element-size.ts';
import { listOf } from '../../kit/record.ts';
import { CreateRoomDialog } from '../../screens.ts';
import { communityGuildsQuery, officialGamesQuery, officialGuildsQuery } from '../../service/first-screen.ts';
import { useRoomJoin } from '../../service/room/use-room-join.tsx';
import { useOpenDiscoverGuild } from '../cards/open-discover-guild.ts';
import { CommunityRail } from './community-rail.tsx';
import { GameFilter } from './game-filter.tsx';
import { getWindowsScrollbarWidth, lobbyLayout } from './lobby-layout.ts';
import { compareOfficialGuilds, fallbackCommunities, gameOptionsOf, sortGames } from './lobby-order.ts';
import { LobbyPromoCarousel } from './lobby-promo-carousel.tsx';
import { LobbyRooms } from './lobby-rooms.tsx';
import { useEnterRoom } from './use-enter-room.ts';

export function TeamLobby() {
  const [measure, column] = useElementSize();
  // One measurement of the scrolling element sets the content width, the rail's columns and card
  // width and the room columns, so they change together on a resize.
  const { width, railColumns, cardWidth, roomColumns } = lobbyLayout(column.width, getWindowsScrollbarWidth());
  const { data: allGames } = useQuery(officialGamesQuery);
  const { data: officialPage, isFetched } = useQuery(officialGuildsQuery);
  const { data: communityPage } = useQuery(communityGuildsQuery);
  const games = useMemo(() => sortGames(listOf(allGames)), [allGames]);
  // `toSorted` leaves its input as it was, which matters because the input may be the very array
  // that the query cache holds.
  const official = useMemo(() => listOf(officialPage?.list).toSorted(compareOfficialGuilds), [officialPage]);
  const gameOptions = useMemo(() => gameOptionsOf(games, official), [games, official]);

  const [chosenId, choose] = useState<number>();
  // The state holds just the id, and the game is looked up on each render. If 7 was chosen and a
  // refetch brings only games 3 and 5, `game` becomes undefined and the page behaves as if none
  // were chosen.
  const game = games.find(({ id }) => id === chosenId);
  const [creating, setCreating] = useState(false);
  // Undefined while no game can be offered. That disables the button above the rooms and also
  // tells `LobbyRooms` that creating isn't possible.
  const create = gameOptions.length > 0 ? () => setCreating(true) : undefined;
  const openGuild = useOpenDiscoverGuild();
  const enter = useEnterRoom();
  // `passwordPrompt` is an element and has to stay in the output below, or a join that needs the
  // prompt can't show it.
  const [joinLobbyRoom, passwordPrompt] = useRoomJoin({ enter });

  return (
    <div ref={measure} className="h-full overflow-x-hidden overflow-y-scroll">
      <div style={{ width }} className="mx-auto pt-3 pb-6">
        <div className="group/rail">
          <header className="flex h-14 items-center justify-between gap-4">
            <h2 className="shrink-0 text-title font-semibold">组队大厅</h2>
            <div className="w-2/5 max-w-135 min-w-115">
              <ErrorBoundary>
                <LobbyPromoCarousel />
              </ErrorBoundary>
            </div>
          </header>
          <CommunityRail
            guilds={official}
            loading={!isFetched}
            columns={railColumns}
            cardWidth={cardWidth}
            onEnter={openGuild}
          />
        </div>
        <div className="mt-2 mb-4 flex items-center gap-6">
          <GameFilter games={games} gameId={game?.id} onChange={choose} />
          <Button look="primary" title="创建房间" disabled={!create} onClick={create} className="pl-3.5">
            <PlusIcon />
            创建房间
          </Button>
        </div>
        <LobbyRooms
          game={game}
          columns={roomColumns}
          communities={fallbackCommunities(listOf(communityPage?.list), games, game?.id)}
          onJoin={joinLobbyRoom}
          onEnter={openGuild}
          onCreate={create}
        />
      </div>
      {passwordPrompt}
      <CreateRoomDialog
        open={creating}
        onClose={() => setCreating(false)}
        gameOptions={gameOptions}
        gameId={game?.id}
        guildId={gameOptions.find(({ id }) => id === game?.id)?.guild_id}
        onSuccess={(id, room_name, guild_id) => guild_id && enter({ id, room_name, guild_id })}
      />
    </div>
  );
}
