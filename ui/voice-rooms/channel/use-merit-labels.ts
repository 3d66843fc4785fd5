/*
 * Turns a guild's member query into a lookup table from user id to merit label.
 */
import { useInfiniteQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { guildMembersQuery, memberMeritLabel } from '../../service/guild/guild-members.ts';

/** By user id, for the first page of the guild's members. */
export function useMeritLabels(guildId: string): ReadonlyMap<string, string | undefined> {
  // The key must follow the spread to replace the query's own.
  const { data: members } = useInfiniteQuery({
    ...guildMembersQuery(guildId),
    queryKey: ['guild-members-voice-card', guildId],
    meta: { silent: true },
  });
  // Empty until the members arrive; ids become strings to match those of the tiles.
  return useMemo(
    () => new Map(members?.map((member) => [String(member.user_id), memberMeritLabel(member)])),
    [members],
  );
}
