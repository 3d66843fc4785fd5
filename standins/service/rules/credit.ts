// The marketplace's credit: a ledger of changes, from which every user's score follows.
import { Refusal } from '../api.ts';
import type { User, World } from '../world.ts';

export const DAY = 86_400_000;
const FULL = 100;
const BEIJING_OFFSET = 8 * 3_600_000;

export interface CreditEvent {
  id: number;
  user: User;
  kind: 'penalty' | 'reversal' | 'deal' | 'recovery';
  reason: string;
  delta: number;
  score_after: number;
  reversed: boolean;
  at: number;
  source_type: string;
  source_id: number;
  /** The other side of a deal. */
  partner?: User;
}

export const PENALTIES = [
  { code: 'no_show', name: '接单后无故爽约', delta: -10 },
  { code: 'false_claim', name: '虚假资料或凭证', delta: -15 },
  { code: 'private_deal', name: '诱导私下交易', delta: -20 },
];

/** Epoch milliseconds at which today began in Beijing. */
export const beijingMidnight = (): number => Date.now() - ((Date.now() + BEIJING_OFFSET) % DAY);

/** The latest first. */
export const creditEventsOf = (world: World, user: User) => world.creditEvents.filter((event) => event.user === user);

export const creditOf = (world: World, user: User): number => creditEventsOf(world, user)[0]?.score_after ?? FULL;

export const isRestricted = (world: World, user: User): boolean => creditOf(world, user) < 60;

export function requireCredit(world: World, user: User): void {
  if (isRestricted(world, user)) throw new Refusal('信用分低于60分，暂不能发起新交易或报名', { status: 403 });
}

type Change = Pick<CreditEvent, 'kind' | 'reason' | 'delta'> & Partial<CreditEvent>;

export function changeCredit(world: World, user: User, change: Change): void {
  const before = creditOf(world, user);
  const score_after = Math.min(FULL, Math.max(0, before + change.delta));
  if (score_after === before) return;
  const defaults = { reversed: false, at: Date.now(), source_type: '', source_id: 0 };
  const delta = score_after - before;
  world.creditEvents.unshift({ ...defaults, ...change, id: world.nextId(), user, delta, score_after });
}

/** A settled deal of at least one yuan restores a point to each side: three a day, and one for each partner. */
export function rewardDeal(
  world: World,
  sides: [User, User],
  { cents, ...source }: { source_type: 'order' | 'bounty'; source_id: number; cents: number },
): void {
  if (cents < 100) return;
  for (const user of sides) {
    const partner = sides.find((side) => side !== user);
    const today = creditEventsOf(world, user).filter(({ kind, at }) => kind === 'deal' && at >= beijingMidnight());
    if (today.length >= 3 || today.some((event) => event.partner === partner)) continue;
    changeCredit(world, user, { kind: 'deal', reason: '正常履约并完成结算', delta: 1, partner, ...source });
  }
}
