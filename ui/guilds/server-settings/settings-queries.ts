/** The lists that only the server settings read. Each tab shows its own failure. */
import { queryOptions } from '@tanstack/react-query';
import { asNumber, recordsOf } from '../../kit/record.ts';
import { answerOf } from '../../service/client.ts';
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

/**
 * Results count as fresh for 30 seconds, so reopening a tab within that time doesn't refetch by
 * itself.
 */
const quiet = { staleTime: 30_000, meta: { silent: true } };

/**
 * `quiet` is spread last so that its `staleTime` and its whole `meta` object replace those of the
 * shared query.
 */
export const rolesQuery = (id: string) => queryOptions({ ...guildRolesQuery(id), ...quiet });

export const categoriesQuery = (id: string) =>
  queryOptions({
    queryKey: guildCategoriesKey(id),
    queryFn: async () => readCategories(await answerOf(getApiGuildsByIdCategories({ path: { id } }))),
    ...quiet,
  });

export const channelsQuery = (id: string) =>
  queryOptions({
    queryKey: guildChannelsKey(id),
    queryFn: async () => readChannels(await answerOf(getApiGuildsByIdChannels({ path: { id } }))),
    ...quiet,
  });

/** Fetches all members, or the first `page_size`. */
export const membersQuery = (id: string, view: string, page_size?: number) =>
  queryOptions({
    queryKey: [...guildMembersKey(id), view, ...(page_size ? [page_size] : [])],
    // The size is part of the key, so a full list and a first page are cached apart. Since the key
    // starts with `guildMembersKey`, invalidating that prefix reaches every view.
    async queryFn() {
      const query = page_size ? { page: 1, page_size } : undefined;
      const answer = await answerOf(getApiGuildsByIdMembers({ path: { id }, query }));
      // The answer may be a bare array or an object with a `list`. Records without a `user_id` are
      // dropped.
      const list = recordsOf(Array.isArray(answer) ? (answer as typeof answer.list) : answer?.list).filter(
        (member) => member.user_id,
      );
      // Without a usable total, the count is that of the records left after filtering.
      return { list, total: asNumber(answer?.total) ?? list.length };
    },
    ...quiet,
  });

export const bansQuery = (id: string) =>
  queryOptions({
    queryKey: ['guild-bans', id],
    async queryFn() {
      // Just the first 100 bans are requested; no further page follows.
      const query = { page: 1, page_size: 100 };
      return recordsOf((await answerOf(getApiGuildsByIdBans({ path: { id }, query })))?.list);
    },
    ...quiet,
  });
