/*
 * Joins the address, the two polled queries and the operations' store into what a board renders.
 * The store holds the clock, the pending teams, the notice and the open detail; the chosen range
 * is local state. A linked team id sets the range and opens the detail, whose id then drives the
 * detail query.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { useIsOpen } from '../../kit/layers/opening.tsx';
import { useRoute, useRouter } from '../../kit/router.ts';
import { useStore } from '../../kit/store.ts';
import { getErrorMessage } from '../../service/client.ts';
import { buildChannelTabPath } from '../../service/guild/channel-path.ts';
import type { ScheduledTeamFilters } from '../../service/guild/scheduled-team.ts';
import type { EnterRoom } from '../../service/room/team-room.ts';
import { useUser } from '../../service/session/current-user.ts';
import { getCurrentUserId } from '../../service/session/tokens.ts';
import { useLateFailure } from '../../service/window/use-late-failure.ts';
import { linkedTeamId, visibleTeams } from './team-item.ts';
import { createTeamOperations } from './team-operations.ts';
import { BOARD_TICK, teamDetailQuery, teamListQuery } from './team-queries.ts';

/**
 * The game is left out because the caller passes it in.
 */
type Range = Required<Omit<ScheduledTeamFilters, 'game'>>;
export const MY_TEAMS: Range = { scope: 'mine', day: 'all' };

/** The teams that a board shows, its open detail and its operations. The guild must not change. */
export function useTeamBoard(guildId: string, game: string | undefined, enterRoom: EnterRoom) {
  // A string, as the ids in the team items are.
  const userId = String(useUser().data?.id ?? getCurrentUserId() ?? '');
  const readUserId = useStable(() => userId);
  const isShown = useIsOpen(true);
  // A response that arrives after the user has left the board must not turn their microphone on.
  const onJoinRoom = useStable(async (roomId: string, roomName?: string) => isShown() && enterRoom(roomId, roomName));
  const reportIfLeft = useLateFailure();
  // Created once, so that the store survives renders. That is why the user's id is passed as a
  // function and the guild must stay the same.
  const [operations] = useState(() => createTeamOperations({ guildId, userId: readUserId, onJoinRoom, reportIfLeft }));
  const { now, busy, notice, detail: opened } = useStore(operations.state);
  useEffect(() => {
    // Lets labels and filters move on with time even when no new data arrives.
    const timer = setInterval(() => operations.change({ now: Date.now() }), BOARD_TICK);
    return () => clearInterval(timer);
  }, [operations]);

  const router = useRouter();
  const linkedId = linkedTeamId(useRoute().values.scheduled_team);
  // Starting with the linked range spares a first request for the wrong list.
  const [range, setRange] = useState<Range>(linkedId ? MY_TEAMS : { scope: 'all', day: 'all' });
  useEffect(() => {
    if (!linkedId) return;
    // Needed as well as the initial state, for a link followed while the board is already mounted.
    setRange(MY_TEAMS);
    operations.change({ detail: { id: linkedId } });
    // A link works once: left in the address, it would open the team at every visit, and not when pressed again.
    void router.replace(buildChannelTabPath(guildId, 'recruit', router.get().values));
  }, [linkedId, operations, guildId, router]);

  const list = useQuery(teamListQuery(guildId, { game, ...range }));
  const detail = useQuery(teamDetailQuery(guildId, opened?.id));
  // An error counts once no request is running.
  const detailError = detail.isFetching ? null : detail.error;
  useEffect(() => {
    // Closing the detail drops its id, which also disables the detail query and its polling.
    if (detailError) operations.change({ detail: undefined, notice: getErrorMessage(detailError, '约局详情加载失败') });
  }, [detailError, operations]);

  // Uses the store's clock, as runScheduledTeamAction does, so a button's label and its effect are
  // judged at the same time.
  const viewer = { userId, now };
  // A failed list shows no teams, even if older data is cached. An opened team shows the list's
  // copy, if there is one, until its own data arrives.
  return {
    operations,
    viewer,
    busy,
    notice,
    range,
    setRange,
    teams: visibleTeams((!list.error && list.data) || [], { game, ...range }, viewer),
    loading: list.isPending || list.isPlaceholderData,
    loadError: list.error ? getErrorMessage(list.error, '预约组队加载失败') : '',
    detail: opened && (detail.data ?? opened.listed),
  };
}
