/** The paginated member list of a guild. */
import { type InfiniteData, infiniteQueryOptions } from '@tanstack/react-query';
import { recordsOf, trimmedText } from '../../kit/record.ts';
import { answerOf } from '../client.ts';
import { getApiGuildsByIdMembers } from '../operations/guilds.ts';
import type { GuildMember } from './guild.ts';
import { guildMembersKey } from './guild-queries.ts';
import { HIGHEST_MERIT_LEVEL } from './levels/merit-level.ts';

export const MEMBER_PAGE_SIZE = 200;

interface MemberPage {
  list?: GuildMember[];
  page?: number;
  page_size?: number;
  total?: number;
}

/** Deduplicated: if a member joins between two requests, consecutive pages overlap. */
function loadedMembers({ pages }: InfiniteData<MemberPage>): GuildMember[] {
  const seen = new Set<number>();
  return pages.flatMap((page) => recordsOf(page.list)).filter(({ user_id }) => !seen.has(user_id) && seen.add(user_id));
}

/**
 * `data` is the members of all loaded pages. `view` gives each screen its own cache entry. `useInfiniteQuery({
 * ...guildMembersQuery(guildId, 'panel'), refetchInterval: 10_000 })`
 */
export const guildMembersQuery = (id: string, ...view: (string | number)[]) =>
  infiniteQueryOptions({
    queryKey: [...guildMembersKey(id), ...view] as readonly unknown[],
    queryFn: async ({ pageParam: page, signal }): Promise<MemberPage> =>
      (await answerOf(
        getApiGuildsByIdMembers({ path: { id }, query: { page, page_size: MEMBER_PAGE_SIZE }, signal }),
      )) ?? {},
    initialPageParam: 1,
    getNextPageParam: ({ page = 1, page_size = MEMBER_PAGE_SIZE, total = 0 }) =>
      page * page_size < total ? page + 1 : undefined,
    select: loadedMembers,
    staleTime: 30_000,
    enabled: id !== '',
  });

/** For `setQueryData`: the loaded pages with one member replaced. */
export const withMember = (changed: GuildMember) => (data: InfiniteData<MemberPage, number> | undefined) =>
  data && {
    ...data,
    pages: data.pages.map((page) => ({
      ...page,
      list: recordsOf(page.list).map((member) => (member.user_id === changed.user_id ? changed : member)),
    })),
  };

/** A member's label for `MeritLevelBadge`; undefined without a level. */
export function memberMeritLabel(
  member: Pick<GuildMember, 'merit_level_name' | 'battle_level_name' | 'merit_level'>,
): string | undefined {
  const name = trimmedText(member.merit_level_name) || trimmedText(member.battle_level_name);
  if (name) return name;
  const level = Number(member.merit_level);
  return Number.isInteger(level) && level > 0 ? `LV.${Math.min(level, HIGHEST_MERIT_LEVEL)}` : undefined;
}
