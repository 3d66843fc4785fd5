import { recordsOf } from '../../kit/record.ts';
import { bountyPermissions } from '../../service/companion/bounty-rules.ts';
import { companionPost, companionRead, companionRows } from '../../service/companion/companion.ts';
import { serviceGameName } from '../../service/companion/service-games.ts';
import { refreshQueries } from '../../service/query-client.ts';
import { addOnce, sendOnce } from '../../service/send-once.ts';
import { getToken } from '../../service/session/tokens.ts';
import type { Bounty, BountyTask } from './bounty.ts';
import { appliedBountiesQuery } from './own-lists/own-list-queries.ts';

export const readBounty = (id: number): Promise<Bounty> => companionRead(`/api/bounties/${id}`);

/** Refetches the bounty, and throws unless the viewer may open this view of it now. */
export async function readBountyFor(view: 'task' | 'apply' | 'manage', id: number, viewerId: string | undefined) {
  if (view === 'apply' && !getToken()) throw new Error('请先登录后报名悬赏');
  const bounty = await readBounty(id);
  const { canApply, owner } = bountyPermissions(bounty.status, bounty.user_id, viewerId);
  if (view === 'apply' && !canApply) throw new Error('此悬赏当前不可报名，请刷新查看最新状态');
  if (view === 'manage' && !owner) throw new Error('仅发布者可以管理此悬赏');
  return bounty;
}

export async function applyToBounty({ id }: BountyTask, message: string, viewerId: string | undefined): Promise<void> {
  await readBountyFor('apply', id, viewerId);
  await sendOnce({
    send: () => companionPost(`/api/bounties/${id}/apply`, { message }),
    record: appliedBountiesQuery(viewerId),
    isDone: ({ list }) => recordsOf(list).some((bounty) => bounty.id === id),
    unclear: '未能确认报名结果，报名可能已提交，请先查看我的悬赏',
  });
  await refreshQueries(['service-bounties'], ['bounty-detail', id], ['bounty-applications', id]);
}

export interface NewBounty {
  /** The id of a built-in game, or a name. */
  game: string;
  title: string;
  description?: string;
  region: string;
  type: string;
  target: string;
  time: string;
  /** Yuan. */
  amount: number;
  applicationDeadline: string;
}

/** Escrows the reward and publishes the bounty. `onLate` is called if that shows only after an unclear outcome. */
export async function publishBounty(bounty: NewBounty, onLate?: () => void): Promise<void> {
  const body = {
    game: serviceGameName(bounty.game),
    title: bounty.title,
    description: bounty.description ?? '',
    region: bounty.region,
    service_type: bounty.type,
    target_rank: bounty.target,
    expected_time: bounty.time,
    reward_amount: Math.round(bounty.amount * 100),
    application_deadline: bounty.applicationDeadline,
  };
  const { title, reward_amount } = body;
  await addOnce<unknown, Bounty>({
    send: () => companionPost('/api/bounties', body, '发布失败，请稍后重试'),
    readList: (signal) => companionRows('/api/bounties/published?page=1&page_size=12', signal),
    like: { title, reward_amount },
    refresh: () => refreshQueries(['service-bounties'], ['bounty-publish-terms'], ['bounty-published']),
    unclear: '未能确认发布结果，赏金可能已托管，请先在“我的悬赏”中查看',
    onLate,
  });
  await refreshQueries(['service-bounties']);
}
