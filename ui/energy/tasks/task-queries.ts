/*
 * Loads the daily energy tasks and claims their rewards. The task query sets a timer from its own
 * refresh_at, and when that fires the list is fetched again. A claim runs as a mutation under a
 * shared key, by which a second claim of the same task is refused while the first is running.
 * Success and failure both refresh the task list and the energy, but success delays the energy so
 * that the animation can arrive first.
 */
import { useMutation, useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { recordsOf, textOf } from '../../kit/record.ts';
import { answerOf } from '../../service/client.ts';
import {
  getApiPointsDailyTasksOptions,
  getApiPointsDailyTasksQueryKey,
  postApiPointsDailyTasksByIdClaim,
} from '../../service/operations/points.ts';
import { refreshEnergy } from '../../service/points/energy.ts';
import { refreshQueries } from '../../service/query-client.ts';
import { sendOnce, toastFailure } from '../../service/send-once.ts';
import { toast } from '../../service/window/toast-store.ts';
import { tellWindow } from '../../service/window/window-events.ts';
import { isRunningFor } from '../is-running-for.ts';
import { delayUntilReset } from './daily-task.ts';

export const ENERGY_CLAIMED_EVENT = 'zovo:energy-claimed';

/** Delays the balance update until just after the reward animation has reached it. */
const BALANCE_DELAY_MS = 680;
/**
 * Shared by all claims, so it can't tell tasks apart. The running check needs the task id as well.
 */
const CLAIM_KEY = ['claim-daily-task'];

const refreshTasks = () => refreshQueries(getApiPointsDailyTasksQueryKey());

/** Today's tasks, refetched at the daily reset. */
export function useDailyTasks() {
  const query = useQuery(getApiPointsDailyTasksOptions());
  const refreshAt = query.data?.data?.refresh_at;
  // Without a usable reset time no timer is set. When a refetch brings a new refresh_at, the old
  // timer is cleared and the next one started.
  useEffect(() => {
    const delay = delayUntilReset(refreshAt, Date.now());
    if (delay === undefined) return;
    const timer = setTimeout(refreshTasks, delay);
    return () => clearTimeout(timer);
  }, [refreshAt]);
  return query;
}

interface Claim {
  id: string;
  reward: number;
  startX: number;
  startY: number;
}

/** A claim stays pending until the list is refetched. `claimingId` is the claim started last. */
export function useTaskClaim() {
  const { mutate, isPending, variables } = useMutation({
    mutationKey: CLAIM_KEY,
    meta: { silent: true },
    mutationFn: ({ id }: Claim) =>
      sendOnce({
        send: () => answerOf(postApiPointsDailyTasksByIdClaim({ path: { id } })),
        record: getApiPointsDailyTasksOptions(),
        // A task counts as claimed if the list holds its id with the status 'done'. The listed id
        // goes through textOf because the claim's id is a string.
        isDone: ({ data }) => recordsOf(data?.tasks).some((task) => textOf(task.id) === id && task.status === 'done'),
        refresh: refreshEnergy,
        unclear: '未能确认领取结果，奖励可能已到账，请先查看“能量明细”',
      }),
    // The returned promise keeps the mutation pending until the task list is back. The delayed
    // energy refresh isn't part of it and doesn't hold the button.
    onSuccess(_answer, { reward, startX, startY }) {
      toast('success', '领取成功');
      tellWindow(ENERGY_CLAIMED_EVENT, { reward, startX, startY });
      setTimeout(refreshEnergy, BALANCE_DELAY_MS);
      return refreshTasks();
    },
    onError(failure) {
      toastFailure(failure, '领取失败，请稍后重试');
      // The reward may have been claimed before, by a request whose answer was lost.
      return Promise.all([refreshTasks(), refreshEnergy()]);
    },
  });
  return {
    claimingId: isPending ? variables.id : undefined,
    // Ignores an empty id and a task whose claim is still running, even one started before this
    // component was mounted. Different tasks may overlap: if 'b' is claimed while 'a' is pending,
    // claimingId moves on to 'b'.
    claim(claim: Claim) {
      if (claim.id && !isRunningFor(CLAIM_KEY, claim.id)) mutate(claim);
    },
  };
}
