/** The lists that only the server settings read. Each tab shows its own failure. */
import { queryOptions } from '@tanstack/react-query';
import { asNumber, recordsOf } from '../../kit/record.ts';
import { readCategories, readChannels } from '../../service/guild/guild.ts';
import {
  guildCategoriesKey,
  guildChannelsKey,
  guildMembersKey,
  guildRolesQuery,
} from '../../service/guild/guild-queries.ts';
import {
  getApiGuildsByIdBans,
  getApiGuildsByIdCategories,
  getApiGuildsByIdChannels,
  getApiGuildsByIdMembers,
} from '../../service/operations/guilds.ts';
import { send } from '../requests.ts';

const quiet = { staleTime: 30_000, meta: { silent: true } };

export const rolesQuery = (id: string) => queryOptions({ ...guildRolesQuery(id), ...quiet });

export const categoriesQuery = (id: string) =>
  queryOptions({
    queryKey: guildCategoriesKey(id),
    queryFn: async () => readCategories(await send((signal) => getApiGuildsByIdCategories({ path: { id }, signal }))),
    ...quiet,
  });

export const channelsQuery = (id: string) =>
  queryOptions({
    queryKey: guildChannelsKey(id),
    queryFn: async () => readChannels(await send((signal) => getApiGuildsByIdChannels({ path: { id }, signal }))),
    ...quiet,
  });

/** Fetches all members, or the first `page_size`. */
export const membersQuery = (id: string, view: string, page_size?: number) =>
  queryOptions({
    queryKey: [...guildMembersKey(id), view, ...(page_size ? [page_size] : [])],
    async queryFn() {
      const query = page_size ? { page: 1, page_size } : undefined;
      const answer = await send((signal) => getApiGuildsByIdMembers({ path: { id }, query, signal }));
      const list = recordsOf(Array.isArray(answer) ? (answer as typeof answer.list) : answer?.list).filter(
        (member) => member.user_id,
      );
      return { list, total: asNumber(answer?.total) ?? list.length };
    },
    ...quiet,
  });

export const bansQuery = (id: string) =>
  queryOptions({
    queryKey: ['guild-bans', id],
    async queryFn() {
      const query = { page: 1, page_size: 100 };
      return recordsOf((await send((signal) => getApiGuildsByIdBans({ path: { id }, query, signal })))?.list);
    },
    ...quiet,
  });
