/** Guild queries and their keys, shared so that one invalidation updates every screen. */
import { queryOptions } from '@tanstack/react-query';
import { recordsOf } from '../../kit/record.ts';
import { answerOf } from '../client.ts';
import { getApiGuildsById, getApiGuildsByIdMembersCheck, getApiGuildsByIdRoles } from '../operations/guilds.ts';
import { queryClient, refreshQueries } from '../query-client.ts';
import { readGuild } from './guild.ts';

/** "my-guilds" matches the user's own list; "guilds" and "discover" match all other guild lists. */
export const guildLists = [['my-guilds'], ['guilds'], ['discover']] as const;

export const guildKey = (id: string) => ['guild-detail', id] as const;
const guildMembershipKey = (id: string) => ['guild-membership', id] as const;
const guildRolesKey = (id: string) => ['guild-roles', id] as const;
export const guildCategoriesKey = (id: string) => ['guild-categories', id] as const;
export const guildChannelsKey = (id: string) => ['guild-channels', id] as const;
/** The keys of all queries that list a guild's categories and channels. */
export const guildStructureKeys = (id: string) => [guildKey(id), guildCategoriesKey(id), guildChannelsKey(id)];
/** The key prefix of all member lists of a guild; each screen appends its own suffix. */
export const guildMembersKey = (id: string) => ['guild-members', id] as const;

/** The guild with its channels: `const { data: guild } = useQuery(guildQuery(guildId));` */
export const guildQuery = (id: string) =>
  queryOptions({
    queryKey: guildKey(id),
    queryFn: async ({ signal }) => {
      const guild = readGuild(await answerOf(getApiGuildsById({ path: { id }, signal })));
      if (!guild) throw new Error('服务器不存在');
      return guild;
    },
    staleTime: 30_000,
    enabled: id !== '',
  });

/** Whether the signed-in user is a member of the guild, and under which nickname. */
export const guildMembershipQuery = (id: string) =>
  queryOptions({
    queryKey: guildMembershipKey(id),
    queryFn: async ({ signal }) => {
      const membership = await answerOf(getApiGuildsByIdMembersCheck({ path: { id }, signal }));
      return { is_member: membership?.is_member === true, nickname: membership?.nickname ?? '' };
    },
    staleTime: 30_000,
    enabled: id !== '',
    meta: { silent: true },
  });

export const guildRolesQuery = (id: string) =>
  queryOptions({
    queryKey: guildRolesKey(id),
    queryFn: async ({ signal }) => recordsOf(await answerOf(getApiGuildsByIdRoles({ path: { id }, signal }))),
    staleTime: 30_000,
    enabled: id !== '',
  });

/** Call after changing a guild or its channels; resolves when the active queries have refetched. Never rejects. */
export const refreshGuild = (id: string): Promise<void> => refreshQueries(...guildStructureKeys(id));

/** After joining, leaving or dissolving a guild. */
export const refreshGuildLists = (): Promise<void> => refreshQueries(...guildLists);

/** Call after a failed change: it may have been carried out, or someone else may have been faster. Never rejects. */
export const recheckGuild = (id: string): Promise<void> =>
  refreshQueries(...guildStructureKeys(id), guildMembershipKey(id), ...guildLists);

/**
 * Call after joining a guild, in any window: refetches the guilds that were cached as a non-member. `joined` is false
 * after a failure, which usually means that the user is still none.
 */
export async function refreshMembership(joined = true): Promise<void> {
  const visited = queryClient.getQueryCache().findAll({ queryKey: ['guild-membership'] });
  const strange = visited.filter(({ state }) => !(state.data as { is_member: boolean } | undefined)?.is_member);
  await Promise.all([
    queryClient.invalidateQueries({ queryKey: ['my-guilds'] }),
    // Reset, not just invalidated, so that a new member isn't shown as a non-member during the refetch.
    ...strange.map(({ queryKey }) => queryClient[joined ? 'resetQueries' : 'invalidateQueries']({ queryKey })),
    ...strange.map(({ queryKey }) => refreshGuild(String(queryKey[1]))),
  ]);
}
