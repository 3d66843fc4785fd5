// The manual decisions of the platform's operators.

import type { World } from '../world.ts';
import { type Bounty, closeBounty, completeBounty, tellOfBounty } from './bounties.ts';
import type { Coach } from './marketplace.ts';
import { notify } from './notices.ts';

export function decideApplication(
  world: World,
  coach: Coach,
  { approved, reason = '' }: { approved: boolean; reason?: string },
): void {
  Object.assign(coach, { status: approved ? 1 : 2, reject_reason: approved ? '' : reason });
  const content = approved ? '你的陪玩入驻申请已通过，可以在陪玩后台开启接单。' : `你的陪玩入驻申请未通过。${reason}`;
  notify(world, coach.user, { title: '入驻审核结果', content });
}

/** Ends a bounty's dispute: the reward goes back to the publisher, or to the selected player. */
export function decideArbitration(
  world: World,
  bounty: Bounty,
  { refund, reason }: { refund: boolean; reason: string },
): void {
  Object.assign(bounty.dispute ?? {}, { status: 1, decision: refund ? 'refund' : 'settle', decision_reason: reason });
  (refund ? closeBounty : completeBounty)(world, bounty);
  tellOfBounty(world, bounty.publisher, bounty, '的仲裁已有结果。');
}
