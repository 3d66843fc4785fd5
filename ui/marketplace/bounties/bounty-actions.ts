/** The five things that a publisher can do with a bounty, for the detail and the management view alike. */
import { isRecord } from '../../kit/record.ts';
import type { BountyPermissions } from '../../service/companion/bounty-rules.ts';
import { companionPost } from '../../service/companion/companion.ts';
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

/** Returns the updated bounty, or undefined if the response doesn't include it. */
export async function sendBountyAction(id: number, action: BountyAction, body: BountyActionBody = {}) {
  const answer = await companionPost<Bounty | null>(`/api/bounties/${id}/${action}`, body);
  return isRecord(answer) ? answer : undefined;
}
