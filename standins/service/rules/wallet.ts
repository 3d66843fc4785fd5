// A user's one wallet: withdrawals and bounties draw on the same money.

import type { User, World } from '../world.ts';
import { type Coach, feeOf, OrderStatus } from './marketplace.ts';

/** A companion's income from completed orders since that time, less the platform's fee. */
export const settledIncome = (world: World, coach: Coach, since = 0): number =>
  world.orders
    .filter((order) => order.coach === coach && order.status === OrderStatus.Completed)
    .filter((order) => order.settled_at !== null && order.settled_at >= since)
    .reduce((sum, order) => sum + order.real_pay - feeOf(order), 0);

/** Cents that can be withdrawn or put into escrow. A refused withdrawal gives its money back. */
export function availableBalance(world: World, user: User): number {
  const coach = world.coaches.find((one) => one.user === user);
  const taken = world.withdrawals.filter((one) => one.user === user && one.status !== 2);
  return user.balance + (coach ? settledIncome(world, coach) : 0) - taken.reduce((sum, one) => sum + one.amount, 0);
}
