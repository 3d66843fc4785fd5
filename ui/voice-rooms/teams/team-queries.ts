import { keepPreviousData, queryOptions } from '@tanstack/react-query';
import { getScheduledTeam, listScheduledTeams, type ScheduledTeamFilters } from '../../service/guild/scheduled-team.ts';
import { queryClient } from '../../service/query-client.ts';
import { normalizeScheduledTeam } from './team-item.ts';

export const BOARD_TICK = 10_000;

/** The board shows its own errors, and caches nothing for a later visit: its buttons must not act on stale data. */
const polled = { refetchInterval: BOARD_TICK, retry: false, gcTime: 0, meta: { silent: true } };

export const teamListQuery = (guildId: string, filters: ScheduledTeamFilters) =>
  queryOptions({
    ...polled,
    queryKey: ['scheduled-teams', guildId, 'list', filters],
    queryFn: async () => (await listScheduledTeams(guildId, filters)).map(normalizeScheduledTeam),
    placeholderData: keepPreviousData,
  });

export const teamDetailQuery = (guildId: string, teamId = '') =>
  queryOptions({
    ...polled,
    queryKey: ['scheduled-teams', guildId, 'detail', teamId],
    queryFn: async () => normalizeScheduledTeam(await getScheduledTeam(guildId, teamId)),
    enabled: teamId !== '',
  });

export const homeTeamsQuery = (guildId: string) =>
  queryOptions({
    queryKey: ['university-home-teams', guildId],
    queryFn: () => listScheduledTeams(guildId, { scope: 'all', day: 'all' }),
    staleTime: 15_000,
    enabled: guildId !== '',
    meta: { silent: true },
  });

export async function reloadTeams(guildId: string): Promise<void> {
  void queryClient.invalidateQueries({ queryKey: homeTeamsQuery(guildId).queryKey });
  const board = { queryKey: ['scheduled-teams', guildId] };
  // Cancel first: the refetch would reuse an initial load in flight, and get the state before the change.
  await queryClient.cancelQueries(board);
  await queryClient.invalidateQueries(board);
}
