/*
 * Runs the one-second customer timer by hand against a started service, and checks the order after
 * each stretch of ticks.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { creditOf } from '../../rules/credit.ts';
import { coachAt, type Order, OrderStatus } from '../../rules/marketplace.ts';
import { startService } from '../../service.ts';

describe('the simulated customers', () => {
  test('in a lively world, approve an application, then book, accept a quote, pay, confirm and review', async () => {
    // Only the interval functions are faked, so `Date.now()` and the service's other asynchronous
    // work stay real.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    const { world, close } = await startService();
    onTestFinished(async () => {
      await close();
      vi.useRealTimers();
    });
    const pass = (seconds: number) => vi.advanceTimersByTime(seconds * 1000);
    const latest = () => world.orders.find((order) => order.coach === coach) as Order;
    const coach = Object.assign(coachAt(world, 501), { status: 0, presence_state: 'accepting', beat_at: Date.now() });
    const credit = creditOf(world, coach.user);
    world.lively = true;

    // Approval falls on tick 8 and the booking on tick 18. The customer then pays on tick 24, once
    // the order's state has held for five seconds.
    pass(25);
    const first = latest();
    expect([coach.status, first.status]).toEqual([1, OrderStatus.PendingAccept]);
    first.status = OrderStatus.PendingConfirm;
    pass(40);
    expect(first).toMatchObject({ status: OrderStatus.Completed, review: { score: 5 } });
    expect(creditOf(world, coach.user)).toBe(credit + 1);

    // The turn has moved on to the haggler, who leaves `payment_started_at` null and so waits for
    // a quote.
    const second = latest();
    expect(second).toMatchObject({ status: OrderStatus.PendingPayment, payment_started_at: null });
    second.pending_quote = { id: 1, duration: 2, total_amount: 6000, real_pay: 6000, note: '' };
    pass(15);
    expect(second).toMatchObject({ status: OrderStatus.PendingAccept, real_pay: 6000 });
  });
});
