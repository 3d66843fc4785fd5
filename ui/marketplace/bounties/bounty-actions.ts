/** The five things that a publisher can do with a bounty, for the detail and the management view alike. */
import type { QueryKey, QueryObserverOptions } from '@tanstack/react-query';
import { isRecord } from '../../kit/record.ts';
import { BOUNTY_STATUS, type BountyPermissions } from '../../service/companion/bounty-rules.ts';
import { companionPost } from '../../service/companion/companion.ts';
import { queryClient, refreshQueries } from '../../service/query-client.ts';
import { sendOnce } from '../../service/send-once.ts';
import { actionsOn, type RecordActions } from '../parts/record-actions.ts';
import type { Bounty } from './bounty.ts';

export const BOUNTY_ACTION_NOTICES = {
  select: '已选定接单者，请确认开启任务。',
  start: '任务已开启，已通知接单者。',
  close: '悬赏已关闭，不再接收报名。',
  complete: '任务已标记完成。',
  arbitrate: '仲裁申请已提交，请等待平台处理。',
};

export type BountyAction = keyof typeof BOUNTY_ACTION_NOTICES;

export const BOUNTY_ACTIONS = {
  select: { permission: 'canSelect', label: '选择此人接单', busyLabel: '正在选择…' },
  start: { permission: 'canStart', label: '确认开启任务', busyLabel: '正在开启…' },
  close: { permission: 'canClose', label: '关闭悬赏', busyLabel: '正在关闭…' },
  complete: { permission: 'canComplete', label: '标记任务完成', busyLabel: '正在提交…' },
  arbitrate: { permission: 'canArbitrate', label: '提交仲裁申请', busyLabel: '正在提交…' },
} satisfies Record<BountyAction, { permission: keyof BountyPermissions; label: string; busyLabel: string }>;

export interface BountyActionBody {
  application_id?: number;
  reason?: string;
}

export const REASON_LENGTH = { least: 4, most: 1000 };

const { selected, active, completed, closed, arbitration } = BOUNTY_STATUS;

/** Which statuses show that an action was carried out, and what to say when its answer was lost. */
const OUTCOMES: Record<BountyAction, { reached: number[]; unclear: string }> = {
  select: {
    reached: [selected, active, completed, arbitration],
    unclear: '未能确认选择结果，接单者可能已选定，请先查看任务状态',
  },
  start: { reached: [active, completed, arbitration], unclear: '未能确认开启结果，任务可能已开启，请先查看任务状态' },
  close: { reached: [closed], unclear: '未能确认关闭结果，悬赏可能已关闭，请先查看任务状态' },
  complete: {
    reached: [completed],
    unclear: '未能确认提交结果，任务可能已完成，赏金可能已结算，请先查看任务状态',
  },
  arbitrate: { reached: [arbitration], unclear: '未能确认提交结果，仲裁可能已申请，请先查看任务状态' },
};

interface BountySource {
  /** The caller's query of the bounty. */
  record: QueryObserverOptions<Bounty> & { queryKey: QueryKey };
  applicantsKey: QueryKey;
}

/**
 * Sends an action, and returns the updated bounty, or undefined if the response doesn't include it. An unclear
 * outcome has already refetched both queries of `source`.
 */
export async function sendBountyAction(
  id: number,
  action: BountyAction,
  body: BountyActionBody,
  { record, applicantsKey }: BountySource,
): Promise<Bounty | undefined> {
  const { reached, unclear } = OUTCOMES[action];
  const before = queryClient.getQueryData<Bounty>(record.queryKey)?.status;
  let doubtful = false;
  const answer = await sendOnce({
    send: () => companionPost<Bounty | null>(`/api/bounties/${id}/${action}`, body),
    record,
    isDone: ({ status, selected_application_id }) =>
      (reached.includes(status) && (action !== 'select' || selected_application_id === body.application_id)) ||
      // A bounty that has moved on in another way resolves the doubt, too.
      (doubtful && before !== undefined && status !== before),
    refresh: () => refreshQueries(applicantsKey),
    unclear,
  }).finally(() => {
    doubtful = true;
  });
  return isRecord(answer) ? answer : undefined;
}

export const bountyActionsOn = (id: number, viewerId: string | undefined): RecordActions<BountyAction> =>
  actionsOn('bounty', id, viewerId);
