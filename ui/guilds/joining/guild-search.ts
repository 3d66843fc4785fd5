// The community search: finds guilds by name or number, and by invite code.
import { useQuery } from '@tanstack/react-query';
import { answerOf } from '../../service/client.ts';
import { type Guild, readGuild, readGuilds } from '../../service/guild/guild.ts';
import {
  extractGuildInviteSearchCode,
  type GuildInviteLink,
  isGuildInviteExpired,
} from '../../service/guild/guild-invite.ts';
import { getApiGuildInviteLinksByCode } from '../../service/operations/guild-invite-links.ts';
import { getApiGuildsDiscover, getApiGuildsSidBySid } from '../../service/operations/guilds.ts';

/**
 * In milliseconds: repeating a search within a minute is answered from the cache.
 */
const FRESH = 60_000;

/** A guild whose number was typed comes first. */
async function searchGuilds(keyword: string, signal: AbortSignal): Promise<Guild[]> {
  // Both requests run side by side. The lookup by number is made for all-digit input alone and
  // swallows its failure, so an unknown number still leaves the other results; a failing discover
  // request rejects the whole search.
  const [page, numbered] = await Promise.all([
    answerOf(getApiGuildsDiscover({ query: { keyword, page: 1, page_size: 20 }, signal })),
    /^\d+$/.test(keyword) && answerOf(getApiGuildsSidBySid({ path: { sid: keyword }, signal })).catch(() => undefined),
  ]);
  const guilds = readGuilds(page?.list);
  const first = readGuild(numbered);
  // The numbered guild may also be in the page, so it is taken out there: id 3 with a page of 7
  // and 3 gives 3, 7.
  return first ? [first, ...guilds.filter(({ id }) => id !== first.id)] : guilds;
}

const isUsable = (invite: GuildInviteLink | null | undefined) =>
  Boolean(invite?.server && invite.target_url) && !isGuildInviteExpired(invite?.expires_at);

export interface GuildSearch {
  searching: boolean;
  guilds: readonly Guild[];
  /** Set only for a valid invite. */
  invite?: GuildInviteLink;
  code?: string;
  /** The input held an invite code, but it is invalid. */
  inviteInvalid: boolean;
}

export function useGuildSearch(query: string): GuildSearch {
  const code = extractGuildInviteSearchCode(query);
  const guilds = useQuery({
    queryKey: ['guilds', 'search', query],
    queryFn: ({ signal }) => searchGuilds(query, signal),
    enabled: query !== '',
    staleTime: FRESH,
  });
  const lookup = useQuery({
    queryKey: ['guildInvite', 'search', code],
    // The fallback only satisfies the type, as `enabled` holds the query back without a code.
    queryFn: ({ signal }) => answerOf(getApiGuildInviteLinksByCode({ path: { code: code ?? '' }, signal })),
    enabled: code !== undefined,
    staleTime: FRESH,
    retry: false,
    meta: { silent: true },
  });
  // A failed refetch keeps the last data, so without the isError check an invite that no longer
  // resolves would still be offered.
  const usable = code !== undefined && !lookup.isError && isUsable(lookup.data);
  // isLoading is false for a disabled query, so text without a code is neither searching for an
  // invite nor invalid.
  return {
    searching: guilds.isLoading || lookup.isLoading,
    guilds: guilds.isError ? [] : (guilds.data ?? []),
    code,
    invite: usable ? lookup.data : undefined,
    inviteInvalid: code !== undefined && !lookup.isLoading && !usable,
  };
}
