/**
 * The queries of the main window's first screen, read by the guild rail and the discover page and prefetched at
 * start-up.
 */
import { queryOptions } from '@tanstack/react-query';
import { recordsOf } from '../kit/record.ts';
import { answerOf } from './client.ts';
import { readGuilds } from './guild/guild.ts';
import { getApiGamesOfficial } from './operations/games.ts';
import { getApiGuilds, getApiGuildsDiscover } from './operations/guilds.ts';
import { getApiBanners } from './operations/platform/banners.ts';
import { getApiRoomsOptions } from './operations/rooms.ts';
import { getApiUsersPresenceStatus } from './operations/users.ts';
import type { PresenceStatus } from './people/presence.ts';

const SECOND = 1000;

export const myGuildsQuery = queryOptions({
  queryKey: ['my-guilds'],
  queryFn: async ({ signal }) => readGuilds(await answerOf(getApiGuilds({ signal }))),
  staleTime: 30 * SECOND,
});

/** How the signed-in user appears to others. */
export const presenceStatusQuery = queryOptions({
  queryKey: ['presence-status'],
  queryFn: async ({ signal }): Promise<PresenceStatus> => {
    const { status } = Object((await getApiUsersPresenceStatus({ signal })).data.data);
    return status === 'invisible' || status === 'away' ? status : 'online';
  },
  staleTime: 300 * SECOND,
});

/** No error toast: the lobby renders without the failed data, and a later refetch fills it in. */
const meta = { silent: true };

/** The lobby has no retry button, and can't create a room without its games and guilds: a failed load is repeated. */
const refetchInterval = ({ state }: { state: { data: unknown; errorUpdateCount: number } }) =>
  state.data === undefined && state.errorUpdateCount > 0 && 10 * SECOND;

export const officialGamesQuery = queryOptions({
  queryKey: ['games', 'official'],
  queryFn: async ({ signal }) => recordsOf(await answerOf(getApiGamesOfficial({ signal }))),
  staleTime: 300 * SECOND,
  refetchInterval,
  meta,
});

export async function fetchDiscoverPage(
  query: { is_official?: boolean; page: number; page_size: number },
  signal: AbortSignal,
) {
  const page = await answerOf(getApiGuildsDiscover({ query, signal }));
  return { list: recordsOf(page?.list), total: page?.total ?? 0 };
}

const discoverRail = (rail: 'official' | 'community') =>
  queryOptions({
    queryKey: ['guilds', 'discover', 'rail', rail],
    queryFn: async ({ signal }) => {
      const { list } = await fetchDiscoverPage({ is_official: rail === 'official', page: 1, page_size: 36 }, signal);
      return { list };
    },
    staleTime: 120 * SECOND,
    refetchInterval,
    meta,
  });
export const officialGuildsQuery = discoverRail('official');
export const communityGuildsQuery = discoverRail('community');

/** The rooms that are looking for players, for the named game or for all games. */
export const openRoomsQuery = (game?: string) =>
  queryOptions({
    ...getApiRoomsOptions({ query: { ...(game && { game }), status: 0 } }),
    staleTime: 120 * SECOND,
    meta,
  });

export const fetchBanners = async ({ signal }: { signal: AbortSignal }) =>
  recordsOf(await answerOf(getApiBanners({ signal })));

export const lobbyBannersQuery = queryOptions({
  queryKey: ['banners', 'lobby-promo'],
  queryFn: fetchBanners,
  staleTime: 300 * SECOND,
  meta,
});
