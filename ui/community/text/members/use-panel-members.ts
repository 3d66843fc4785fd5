import { keepPreviousData, useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { useStable } from '../../../kit/hooks/use-stable.ts';
import { recordsOf } from '../../../kit/record.ts';
import { getUserNotes, MOST_NOTES, type UserNotes } from '../../../messaging/people/user-notes.ts';
import { guildMembersQuery, MEMBER_PAGE_SIZE } from '../../../service/guild/guild-members.ts';
import { useFriends } from '../../../service/people/friend-queries.ts';
import { useCurrentActivity } from '../../../service/people/presence.ts';

export const panelMembersQuery = (guildId: string) => guildMembersQuery(guildId, 'panel', MEMBER_PAGE_SIZE);

/** The loaded members, kept up to date, and the viewer's notes on them. `saved` holds the notes saved in the panel. */
export function usePanelMembers(guildId: string, currentUserId: string, saved: UserNotes) {
  const pages = useInfiniteQuery({
    ...panelMembersQuery(guildId),
    staleTime: 5000,
    refetchInterval: 10_000,
    meta: { silent: true },
  });
  // The query cache refetches only on `visibilitychange`, not when the window regains focus.
  const refresh = useStable(() => {
    if (pages.isStale) void pages.refetch({ cancelRefetch: false });
  });
  useEffect(() => {
    window.addEventListener('focus', refresh);
    return () => window.removeEventListener('focus', refresh);
  }, [refresh]);

  // The viewer's own activity is known locally before the service has it.
  const activity = useCurrentActivity();
  const members = useMemo(() => {
    const loaded = recordsOf(pages.data);
    if (activity === undefined) return loaded;
    return loaded.map((member) => (String(member.user_id) === currentUserId ? { ...member, activity } : member));
  }, [pages.data, activity, currentUserId]);

  const ids = members.slice(0, MOST_NOTES).map(({ user_id }) => user_id);
  const { data: stored } = useQuery({
    queryKey: ['user-notes', ids.join(',')],
    queryFn: () => getUserNotes(ids),
    enabled: ids.length > 0,
    staleTime: 30_000,
    placeholderData: keepPreviousData,
    meta: { silent: true },
  });
  const { data: friends } = useFriends();
  const notes = useMemo<UserNotes>(() => {
    const remarks = recordsOf(friends).map(({ user_id, remark = '' }) => [user_id, remark]);
    return { ...Object.fromEntries(remarks), ...stored, ...saved };
  }, [friends, stored, saved]);

  return { pages, members, notes };
}
