// What the platform's operators decide by hand.
import type { Coach } from './marketplace.ts';
import { notify } from './notices.ts';
import type { World } from './world.ts';

/**
 * Records the decision on the coach, then notifies the applicant. A refusal's reason goes into
 * both the record and the message, while approval clears the stored reason.
 */
export function decideApplication(
  world: World,
  coach: Coach,
  { approved, reason = '' }: { approved: boolean; reason?: string },
): void {
  Object.assign(coach, { status: approved ? 1 : 2, reject_reason: approved ? '' : reason });
  const content = approved ? '你的陪玩入驻申请已通过，可以在陪玩后台开启接单。' : `你的陪玩入驻申请未通过。${reason}`;
  notify(world, coach.user, { title: '入驻审核结果', content });
}
