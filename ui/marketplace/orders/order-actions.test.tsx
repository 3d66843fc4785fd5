// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { testRoot } from '../../kit/test-dom.ts';
import type { CompanionOrder } from '../../service/companion/companion-order.ts';
import { queryClient } from '../../service/query-client.ts';
import { toasts } from '../../service/window/toast-store.ts';
import { LateOrder } from './late-order.tsx';
import { runOrderAction, sendOrderStep, useOrderFailure } from './order-actions.ts';

/** The orders at the service, by id. */
const orders = new Map<number, CompanionOrder>();

beforeEach(() => {
  vi.useFakeTimers();
  for (const id of [1, 2, 3, 4]) orders.set(id, { id, status: 1 });
});
afterEach(() => {
  queryClient.clear();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function accept(id: number, answer: { status: number; message: string }) {
  vi.stubGlobal('fetch', async ({ method, url }: Request) =>
    method === 'GET'
      ? Response.json({ code: 0, data: orders.get(Number(/\d+(?=\?)/.exec(url)?.[0])) })
      : Response.json(answer, { status: answer.status }),
  );
  const order = { id, status: 1 };
  const step = { path: 'accept', isDone: ({ status }: CompanionOrder) => status === 2, doubt: '订单可能已接受' };
  return act(() => runOrderAction(order, 'coach', 'accept', () => sendOrderStep(order, 'coach', step)));
}

const Failure = ({ order }: { order: CompanionOrder }) => useOrderFailure(order);

function screen() {
  const page = document.createElement('div');
  const root = testRoot(page);
  return async (...ids: number[]) => {
    await act(async () => root.render(ids.map((id) => <Failure key={id} order={{ id, status: 1 }} />)));
    await act(() => vi.advanceTimersByTimeAsync(10));
    return page.textContent;
  };
}

test('each order keeps its own doubt, also on a reopened screen, until it shows the result', async () => {
  const show = screen();
  await show(1, 2);
  await accept(1, { status: 504, message: '甲' });
  await accept(2, { status: 504, message: '乙' });
  expect(await show(1, 2)).toMatch(/甲.*乙/);
  await show();
  expect(await show(1, 2)).toMatch(/甲.*乙/);
  orders.set(1, { id: 1, status: 2 });
  await act(() => vi.advanceTimersByTimeAsync(4000));
  expect(await show(1, 2)).toMatch(/^[^甲]*乙[^甲]*$/);
  await show();
  expect(await show(1)).toBe('');
});

test('a refusal is shown beside its order, or as a toast while only another one is open', async () => {
  const show = screen();
  await show(3, 4);
  await accept(3, { status: 400, message: '晚了' });
  expect(await show(3, 4)).toBe('晚了');
  expect(toasts.get()).toEqual([]);
  await show(4);
  await accept(3, { status: 400, message: '又晚了' });
  expect(toasts.get()).toMatchObject([{ message: '又晚了' }]);
  expect(await show(4)).toBe('');
});

test('an order runs one action at a time', async () => {
  const work = vi.fn(() => new Promise(() => {}));
  const order = { id: 5, status: 1 };
  void runOrderAction(order, 'coach', 'accept', work);
  await runOrderAction(order, 'coach', 'accept', work);
  expect(work).toHaveBeenCalledOnce();
});

test('a late order is offered for payment until its time is up', async () => {
  const page = document.createElement('div');
  const order = { id: 6, status: 0, created_at: new Date().toISOString() };
  act(() => testRoot(page).render(<LateOrder order={order} onPay={() => {}} />));
  await act(() => vi.advanceTimersByTimeAsync(599_000));
  expect(page.textContent).toContain('去付款');
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(page.textContent).toBe('');
});
