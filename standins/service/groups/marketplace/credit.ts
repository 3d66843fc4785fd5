// A user's credit score, its history and the weekly recovery.
import { group, Refusal } from '../../api.ts';
import { paged } from '../../fields.ts';
import { changeCredit, creditEventsOf, creditOf, DAY, isRestricted, PENALTIES } from '../../rules/credit.ts';
import type { User } from '../../world.ts';

/**
 * Shows a user's score with its events and grants recovery on request. Both handlers rest on
 * `recoverAt` and the same limit, so can_recover follows the tests that the recover call makes: a
 * score below 80 and a week's wait that is over.
 */
const RECOVERY_LIMIT = 80;

const levelOf = (score: number) => (score >= 90 ? '优秀' : score >= 80 ? '良好' : score >= 60 ? '合格' : '受限');

export default group((api, world) => {
  /** A week after the last deduction or recovery. */
  const recoverAt = (user: User) => {
    // Taking the first match as the latest relies on the events coming newest first. A reversed
    // penalty is passed over and doesn't prolong the wait.
    const last = creditEventsOf(world, user).find(
      ({ kind, reversed }) => kind === 'recovery' || (kind === 'penalty' && !reversed),
    );
    return last ? last.at + 7 * DAY : Date.now();
  };

  api.get('/api/user/credit', ({ user, query }) => {
    const score = creditOf(world, user);
    const { list, total } = paged(creditEventsOf(world, user), query);
    return {
      score,
      level: levelOf(score),
      restricted: isRestricted(world, user),
      can_recover: score < RECOVERY_LIMIT && recoverAt(user) <= Date.now(),
      recover_at: new Date(recoverAt(user)).toISOString(),
      rules: PENALTIES,
      total,
      events: list.map(({ user: _user, partner: _partner, kind: _kind, at, ...event }) => ({
        ...event,
        created_at: new Date(at).toISOString(),
      })),
    };
  });

  api.post('/api/user/credit/recover', ({ user }) => {
    const missing = RECOVERY_LIMIT - creditOf(world, user);
    if (missing <= 0) throw new Refusal('信用分已达到80分，请通过正常履约继续恢复');
    if (recoverAt(user) > Date.now()) throw new Refusal('还未到可申请恢复的时间');
    // Capped so that recovery stops at the limit: a score of 60 rises by 5 to 65, one of 78 by
    // only 2 to 80.
    changeCredit(world, user, { kind: 'recovery', reason: '主动申请恢复', delta: Math.min(5, missing) });
  });
});
