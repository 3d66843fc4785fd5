// @vitest-environment happy-dom
import { act } from 'react';
import type { Root } from 'react-dom/client';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { testRoot } from '../../kit/test-dom.ts';
import type { CompanionOrder } from '../../service/companion/companion-order.ts';
import { CompanionPayment } from './companion-payment.tsx';

// Renders the address as plain text, so that code() can read which payment URL is on screen.
vi.mock('qrcode.react', () => ({ QRCodeSVG: ({ value }: { value: string }) => <code>{value}</code> }));

let page: HTMLElement;
let root: Root;
let order: CompanionOrder;
/**
 * Read together with order when onRefresh is called, so a test can change the outcome of a refresh
 * without rendering again.
 */
let isError: boolean;
/** Resolvers of the pending requests, by the last segment of the path. */
let waiting: Record<'pay' | 'status', ((answer: Response) => void)[]>;

// Fake timers come first: created_at then matches the start of the test clock, and only pass()
// moves the payment deadline closer.
beforeEach(() => {
  vi.useFakeTimers();
  waiting = { pay: [], status: [] };
  vi.stubGlobal(
    'fetch',
    ({ url }: Request) => new Promise((answer) => waiting[url.endsWith('/pay') ? 'pay' : 'status'].push(answer)),
  );
  isError = false;
  order = { id: 1, status: 0, real_pay: 5000, created_at: new Date().toISOString() };
  page = document.createElement('div');
  root = testRoot(page);
});
// The page is unmounted while the fake timers are still installed, so its intervals are cleared on
// the clock that created them.
afterEach(() => {
  act(() => root.unmount());
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
/**
 * The change applies to this render only. A refresh still returns the unchanged order.
 */
const show = (change: Partial<CompanionOrder> = {}) =>
  act(async () =>
    root.render(
      <CompanionPayment
        order={{ ...order, ...change }}
        checking={false}
        onRefresh={async () => ({ isError, data: order })}
      />,
    ),
  );
/**
 * place selects among the requests still waiting, oldest first, so answers can arrive out of
 * order. The extra 10 ms let the response reach the page.
 */
const answer = (pay_url: string, place = 0) => {
  waiting.pay.splice(place, 1)[0]?.(Response.json({ code: 0, data: { pay_url } }));
  return pass(10);
};
const fail = (status: number) => {
  waiting.pay.shift()?.(Response.json({ code: status, message: '' }, { status }));
  return pass(10);
};
const press = (name: string) =>
  act(async () => [...page.querySelectorAll('button')].find((button) => button.textContent.includes(name))?.click());
const code = () => page.querySelector('code')?.textContent;

describe('the cashier', () => {
  test('never shows a payment URL beside a different amount', async () => {
    await show();
    await answer('for 50');
    await show({ pending_quote: { id: 1, duration: 2, total_amount: 8000, real_pay: 8000 } });
    expect([code(), waiting.pay.length]).toEqual([undefined, 0]);
    await show({ real_pay: 8000 });
    expect(code()).toBeUndefined();

    // Two requests now wait, for 80 and for 90. The newer is answered first, and the late answer
    // for 80 must not replace it.
    await show({ real_pay: 9000 });
    await answer('for 90', 1);
    await answer('for 80');
    expect(code()).toBe('for 90');
  });

  test('never overlaps status checks, renews the code after five minutes, and stops after ten', async () => {
    await show();
    await answer('first');
    // The status request is left unanswered, so ten seconds of polling must not add a second one.
    await pass(10_000);
    expect(waiting.status).toHaveLength(1);
    await pass(290_000);
    await answer('second');
    expect(code()).toBe('second');

    // About 300,020 ms have passed, so this step leads to 599,020 and the last second of ten
    // minutes. The next 985 ms cross 600,000, after which the request counts must stand still.
    await pass(299_000);
    expect(page.textContent).toContain('剩余 00:01');
    await pass(985);
    const checks = waiting.status.length;
    await pass(400_000);
    expect(page.textContent).toContain('付款时间已到');
    expect([code(), waiting.pay.length, waiting.status.length]).toEqual([undefined, 0, checks]);
  });

  test('repeats a failed request by itself only after a change of payment method', async () => {
    await show();
    // An empty address counts as a failure. Twenty seconds pass without a new request, which the
    // empty queue below confirms.
    await answer('');
    await pass(20_000);
    expect(page.textContent).toContain('支付宝收银台地址为空，请稍后重试');
    await press('微信支付');
    expect(waiting.pay).toHaveLength(0);
    await press('支付宝');
    await answer('at last');
    expect(code()).toBe('at last');
  });

  test.each([
    ['declined', () => fail(409), '支付暂未开放'],
    ['answered with an error', () => fail(502), '付款码获取失败'],
    ['not answered', () => pass(31_000), '付款码获取失败'],
  ])('repeats a request that was %s when the order is refreshed', async (_, outcome, text) => {
    await show();
    await outcome();
    await pass(20_000);
    expect(page.textContent).toContain(text);
    expect(waiting.status).toHaveLength(0);

    // The unanswered case leaves its old request in the queue. Clearing it makes the next count
    // cover new requests only.
    waiting.pay = [];
    isError = true;
    await press('刷新订单状态');
    // The check may have to wait for Alipay.
    await pass(3000);
    // It may be paid.
    expect([waiting.status.length, waiting.pay.length]).toEqual([1, 0]);
    // Now the order can be read and is still unpaid, so the same press leads to a new payment
    // request.
    isError = false;
    await press('刷新订单状态');
    await pass(3000);
    await answer('at last');
    expect(code()).toBe('at last');
  });

  test.each([
    ['renewal', {}],
    ['first request after the dialog was closed', { payment_started_at: '2026-01-01T00:00:00Z' }],
  ])('looks for the payment of an earlier code after a failed %s', async (_, earlier) => {
    order = { ...order, ...earlier };
    await show();
    // The renewal case first needs a code that was shown and then five minutes to pass. In the
    // other case payment_started_at alone tells of an earlier code.
    if (!order.payment_started_at) {
      await answer('first');
      await pass(300_000);
    }
    await fail(502);
    waiting.status = [];
    await pass(40_000);
    expect(page.textContent).toContain('付款码获取失败');
    expect(waiting.status).not.toHaveLength(0);

    await press('微信支付');
    // Counting restarts after the switch to WeChat, which must end the search for an Alipay
    // payment.
    waiting.status = [];
    await pass(40_000);
    expect(waiting.status).toHaveLength(0);
  });
});
