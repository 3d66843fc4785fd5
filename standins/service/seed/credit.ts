/*
 * Replays one user's credit history through changeCredit, from the oldest event to the newest,
 * with times counted back from now.
 */
import { changeCredit, DAY } from '../rules/credit.ts';
import { named } from '../rules/people.ts';
import type { World } from '../world.ts';

/** The sign-in companion account has 73 points, may request recovery, and has two pages of history. */
export function addCredit(world: World): void {
  const user = named(world, '橘子汽水');
  const change = (daysAgo: number, event: Parameters<typeof changeCredit>[2]) =>
    changeCredit(world, user, { ...event, at: Date.now() - daysAgo * DAY });
  const penalty = (daysAgo: number, reason: string, delta: number, source_type: string, reversed = false) =>
    change(daysAgo, { kind: 'penalty', reason, delta, source_type, source_id: 9000 - daysAgo, reversed });

  penalty(60, '诱导私下交易', -20, 'report');
  penalty(55, '虚假资料或凭证', -15, 'bounty');
  // Eighteen deals, on days 50 to 16, add 18 points.
  for (let day = 50; day > 14; day -= 2) {
    change(day, { kind: 'deal', reason: '正常履约并完成结算', delta: 1, source_type: 'order', source_id: 9000 - day });
  }
  // This penalty and the reversal a day later cancel out, so all events together come to -27.
  penalty(13, '接单后无故爽约', -10, 'order', true);
  change(12, { kind: 'reversal', reason: '申诉成立，撤销处罚', delta: 10 });
  penalty(9, '接单后无故爽约', -10, 'order');
}
