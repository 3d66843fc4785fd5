// @vitest-environment happy-dom
import { act } from 'react';
import type { Root } from 'react-dom/client';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { testRoot } from '../../kit/test-dom.ts';
import type { CompanionOrder } from '../../service/companion/companion-order.ts';
import { CompanionPayment } from './companion-payment.tsx';

vi.mock('qrcode.react', () => ({ QRCodeSVG: ({ value }: { value: string }) => <code>{value}</code> }));

let page: HTMLElement;
let root: Root;
let order: CompanionOrder;
/** Resolvers of the pending requests, by the last segment of the path. */
let waiting: Record<'pay' | 'status', ((answer: Response) => void)[]>;

beforeEach(() => {
  vi.useFakeTimers();
  waiting = { pay: [], status: [] };
  vi.stubGlobal(
    'fetch',
    ({ url }: Request) => new Promise((answer) => waiting[url.endsWith('/pay') ? 'pay' : 'status'].push(answer)),
  );
  order = { id: 1, status: 0, real_pay: 5000, created_at: new Date().toISOString() };
  page = document.createElement('div');
  root = testRoot(page);
});
afterEach(() => {
  act(() => root.unmount());
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const show = (change: Partial<CompanionOrder> = {}) =>
  act(async () =>
    root.render(
      <CompanionPayment
        order={{ ...order, ...change }}
        checking={false}
        onRefresh={async () => ({ isError: false })}
      />,
    ),
  );
const answer = (pay_url: string, place = 0) => {
  waiting.pay.splice(place, 1)[0]?.(Response.json({ code: 0, data: { pay_url } }));
  return pass(10);
};
const choose = (method: string) =>
  act(async () => [...page.querySelectorAll('button')].find((button) => button.textContent.includes(method))?.click());
const code = () => page.querySelector('code')?.textContent;

describe('the cashier', () => {
  test('never shows a payment URL beside a different amount', async () => {
    await show();
    await answer('for 50');
    await show({ pending_quote: { id: 1, duration: 2, total_amount: 8000, real_pay: 8000 } });
    expect([code(), waiting.pay.length]).toEqual([undefined, 0]);
    await show({ real_pay: 8000 });
    expect(code()).toBeUndefined();

    await show({ real_pay: 9000 });
    await answer('for 90', 1);
    await answer('for 80');
    expect(code()).toBe('for 90');
  });

  test('never overlaps status checks, renews the code after five minutes, and stops after ten', async () => {
    await show();
    await answer('first');
    await pass(10_000);
    expect(waiting.status).toHaveLength(1);
    await pass(290_000);
    await answer('second');
    expect(code()).toBe('second');

    await pass(299_000);
    expect(page.textContent).toContain('剩余 00:01');
    await pass(985);
    const checks = waiting.status.length;
    await pass(400_000);
    expect(page.textContent).toContain('付款时间已到');
    expect([code(), waiting.pay.length, waiting.status.length]).toEqual([undefined, 0, checks]);
  });

  test('retries a failed request only after a change of payment method', async () => {
    await show();
    await answer('');
    await pass(20_000);
    expect(page.textContent).toContain('支付宝收银台地址为空，请稍后重试');
    await choose('微信支付');
    expect(waiting.pay).toHaveLength(0);
    await choose('支付宝');
    await answer('at last');
    expect(code()).toBe('at last');
  });
});
