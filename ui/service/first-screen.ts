/** What the main window shows first. The guild rail and the discover page read these entries; start-up fetches them ahead. */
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

/** The lobby makes do without what fails, and a later answer repairs it. */
const meta = { silent: true };

export const officialGamesQuery = queryOptions({
  queryKey: ['games', 'official'],
  queryFn: async ({ signal }) => recordsOf(await answerOf(getApiGamesOfficial({ signal }))),
  staleTime: 300 * SECOND,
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
    meta,
  });
export const officialGuildsQuery = discoverRail('official');
export const communityGuildsQuery = discoverRail('community');

/** The rooms that look for players, of the game with that name or of all games. */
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
