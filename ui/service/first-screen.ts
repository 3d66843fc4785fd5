/** What the main window shows first. The guild rail and the discover page read these entries; start-up fetches them ahead. */
import { queryOptions } from '@tanstack/react-query';
import { recordsOf } from '../kit/record.ts';
import { answerOf } from './client.ts';
import { readGuilds } from './guild/guild.ts';
import { getApiBanners } from './operations/banners.ts';
import { getApiGamesOfficial } from './operations/games.ts';
import { getApiGuilds, getApiGuildsDiscover } from './operations/guilds.ts';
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

export const officialGamesQuery = queryOptions({
  queryKey: ['games', 'official'],
  queryFn: async ({ signal }) => recordsOf((await getApiGamesOfficial({ signal })).data.data),
  staleTime: 300 * SECOND,
});

const discoverRail = (rail: 'official' | 'community') =>
  queryOptions({
    queryKey: ['guilds', 'discover', 'rail', rail],
    queryFn: async ({ signal }) => {
      const query = { is_official: rail === 'official', page: 1, page_size: 36 };
      const { data } = await getApiGuildsDiscover({ query, signal });
      return { list: recordsOf(data.data?.list) };
    },
    staleTime: 120 * SECOND,
  });
export const officialGuildsQuery = discoverRail('official');
export const communityGuildsQuery = discoverRail('community');

/** The rooms that look for players, of all games. */
export const openRoomsQuery = queryOptions({
  ...getApiRoomsOptions({ query: { status: 0 } }),
  staleTime: 120 * SECOND,
});

export const lobbyBannersQuery = queryOptions({
  queryKey: ['banners', 'lobby-promo'],
  queryFn: async ({ signal }) => recordsOf((await getApiBanners({ signal })).data.data),
  staleTime: 300 * SECOND,
});
