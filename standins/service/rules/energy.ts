// Energy points: a ledger for each user, from which balance and battle level follow.
import { Refusal } from '../api.ts';
import type { User } from '../world.ts';

/**
 * The position in the list is the level: 1000 points earned reach level 2.
 */
export const BATTLE_LEVELS = [0, 100, 1000, 5000, 20_000, 60_000, 150_000].map((min_earned, level) => ({
  level,
  name: `LV.${level}`,
  min_earned,
}));

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0);

/**
 * Recomputed from the ledger on each call; spending counts because its entries are negative.
 */
export const balanceOf = (user: User): number => sum(user.ledger.map((entry) => entry.amount));

/**
 * Sums gains only, so spending doesn't lower it. ISO timestamps in UTC sort as text, so `since`
 * must have the same format.
 */
export const earnedBy = (user: User, since = ''): number =>
  sum(user.ledger.filter((entry) => entry.amount > 0 && entry.created_at >= since).map((entry) => entry.amount));

export function giveEnergy(user: User, amount: number, type: string, description: string, at = new Date()): void {
  user.ledger.unshift({ created_at: at.toISOString(), type, amount, description });
}

export function spendEnergy(user: User, amount: number, type: string, description: string): void {
  // Spending the exact balance is allowed and leaves zero.
  if (amount > balanceOf(user)) throw new Refusal('能量余额不足');
  giveEnergy(user, -amount, type, description);
}
