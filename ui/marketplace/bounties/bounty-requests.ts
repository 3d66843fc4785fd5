import { bountyPermissions } from '../../service/companion/bounty-rules.ts';
import { companionPost, companionRead } from '../../service/companion/companion.ts';
import { serviceGameName } from '../../service/companion/service-games.ts';
import { refreshQueries } from '../../service/query-client.ts';
import { getToken } from '../../service/session/tokens.ts';
import type { Bounty, BountyTask } from './bounty.ts';

export const BOUNTY_POLL_MS = 15_000;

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
  await companionPost(`/api/bounties/${id}/apply`, { message });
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

export async function publishBounty(bounty: NewBounty): Promise<void> {
  await companionPost('/api/bounties', {
    game: serviceGameName(bounty.game),
    title: bounty.title,
    description: bounty.description ?? '',
    region: bounty.region,
    service_type: bounty.type,
    target_rank: bounty.target,
    expected_time: bounty.time,
    reward_amount: Math.round(bounty.amount * 100),
    application_deadline: bounty.applicationDeadline,
  });
  await refreshQueries(['service-bounties']);
}
