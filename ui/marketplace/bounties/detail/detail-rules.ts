/** The actions that the detail allows its viewer, given the currently loaded bounty. */
import { positiveId } from '../../../kit/positive-id.ts';
import { BOUNTY_STATUS, type BountyPermissions, bountyPermissions } from '../../../service/companion/bounty-rules.ts';
import type { Bounty } from '../bounty.ts';
import { BOUNTY_ACTIONS, type BountyAction, type BountyActionBody, REASON_LENGTH } from '../bounty-actions.ts';
import { type BountyApplication, BountyApplicationStatus } from '../bounty-application.ts';

const { open, selected, active, arbitration } = BOUNTY_STATUS;

/** Whether a bounty with this status can still change. */
export const isLiveBountyStatus = (status: number | undefined): boolean =>
  [open, selected, active, arbitration].some((live) => live === status);

export const permissionsOf = (record: Bounty | undefined, viewerId: string | undefined): BountyPermissions =>
  bountyPermissions(record?.status ?? -1, record?.user_id, viewerId);

/** Allows nothing on a record that may be stale. An invalid deadline counts as passed. */
export function gatedPermissions(
  record: Bounty | undefined,
  viewerId: string | undefined,
  { ready, now }: { ready: boolean; now: number },
): BountyPermissions {
  const allowed = bountyPermissions(ready && record ? record.status : -1, record?.user_id, viewerId);
  const inTime = !record?.application_deadline || Date.parse(record.application_deadline) > now;
  return { ...allowed, canApply: allowed.canApply && inTime, canSelect: allowed.canSelect && inTime };
}

interface DetailKnowledge {
  record: Bounty | undefined;
  viewerId: string | undefined;
  /** The record is being fetched, or its last fetch failed. */
  syncing: boolean;
  /** Empty while the list is being fetched, and after a failed fetch. */
  applications: BountyApplication[];
}

/** Returns the request body, or the reason why the action isn't allowed. */
export function checkAction(
  action: BountyAction,
  { application_id, reason = '' }: BountyActionBody,
  { record, viewerId, syncing, applications }: DetailKnowledge,
): { body: BountyActionBody } | { refusal: string } {
  const allowed = permissionsOf(record, viewerId);
  if (!allowed.owner) return { refusal: '仅悬赏发布者可以操作此任务。' };
  if (syncing) return { refusal: '正在同步悬赏状态，请稍后重试。' };
  if (!allowed[BOUNTY_ACTIONS[action].permission]) return { refusal: '当前悬赏状态不支持此操作，请刷新后重试。' };
  if (action === 'select') {
    const chosen = applications.find(({ id }) => id === positiveId(application_id));
    const isFree = !record?.selected_application_id && chosen?.status === BountyApplicationStatus.Pending;
    return isFree ? { body: { application_id } } : { refusal: '请从最新报名列表中选择一位待处理的报名者。' };
  }
  if (action === 'arbitrate') {
    const { length } = reason.trim();
    const fits = length >= REASON_LENGTH.least && length <= REASON_LENGTH.most;
    return fits ? { body: { reason: reason.trim() } } : { refusal: '仲裁原因需填写 4 至 1000 个字。' };
  }
  return { body: {} };
}
