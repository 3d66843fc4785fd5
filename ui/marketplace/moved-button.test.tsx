// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act, type ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { type Router, RouterProvider } from '../kit/router.ts';
import { findButton, testRoot } from '../kit/test-dom.ts';
import { OrderStatus } from '../service/companion/companion-order.ts';
import { queryClient, refreshQueries } from '../service/query-client.ts';
import { BountyManage } from './bounties/bounty-manage.tsx';
import { CustomerOrder } from './orders/customer-order.tsx';
import { CompanionOrdersPanel } from './workspace/companion-orders-panel.tsx';

const { PendingAccept, InService, PendingConfirm, Completed } = OrderStatus;

// The query client is shared by all cases, and two of them open the same order, so data left in
// the cache would show up in the next case.
afterEach(() => {
  queryClient.clear();
  vi.useRealTimers();
});

const waiting = (id: number) => ({ id, status: PendingAccept });

interface Case {
  name: string;
  screen: ReactNode;
  /**
   * `before` is the data the service answers with at first, `after` what it answers once the
   * screen is refreshed.
   */
  before: object;
  after: object;
  /** The button that has taken the place of another. */
  button: string;
  /**
   * The one POST that the later press must cause.
   */
  path: string;
}

// Each case changes the data under a mounted screen, so that a new button lies where another one
// was. A press right after the change must send nothing, while the same press a second later must
// work.
test.each<Case>([
  {
    name: 'ending a service puts the payment in the place of the voice room',
    screen: <CustomerOrder id={1} />,
    before: { id: 1, status: InService },
    after: { id: 1, status: PendingConfirm },
    button: '确认服务完成',
    path: '/api/orders/1/confirm',
  },
  {
    name: 'a review shrinks, and the repeated order moves up to its button',
    screen: <CustomerOrder id={1} />,
    before: { id: 1, status: Completed },
    after: { id: 1, status: Completed, review_score: 5 },
    button: '再次下单',
    path: '/api/orders',
  },
  {
    name: 'an accepted order leaves its place to the next',
    screen: <CompanionOrdersPanel />,
    before: { list: [waiting(2), waiting(1)] },
    after: { list: [waiting(1)] },
    button: '接受订单',
    path: '/api/orders/1/accept',
  },
  {
    name: 'a bounty that has started can no longer be closed, but paid',
    screen: <BountyManage taskId={1} viewerId="7" onClose={() => {}} />,
    before: { id: 1, user_id: 7, status: 3 },
    after: { id: 1, user_id: 7, status: 4 },
    button: '标记任务完成',
    path: '/api/bounties/1/complete',
  },
])('$name: only a later press is meant for that', async ({ screen, before, after, button, path }) => {
  // Installed before the render, so that timers started by the screen run on the clock that `pass`
  // moves.
  vi.useFakeTimers();
  let data = before;
  const posts: string[] = [];
  // Answers each request with the current `data`, whatever its path, so reassigning that variable
  // changes the next reload. Only POSTs are recorded, which keeps reads out of the comparison.
  vi.stubGlobal('fetch', async ({ method, url }: Request) => {
    if (method === 'POST') posts.push(new URL(url).pathname);
    return Response.json({ code: 0, data });
  });
  const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
  const press = () => act(async () => findButton(button)?.click());
  act(() =>
    testRoot().render(
      <RouterProvider value={{} as Router}>
        <QueryClientProvider client={queryClient}>{screen}</QueryClientProvider>
      </RouterProvider>,
    ),
  );
  await pass(10);
  data = after;
  // The promise is dropped here, and the following `pass` gives the reload time to arrive.
  await act(async () => void refreshQueries([]));
  await pass(10);
  // `press` silently skips a missing button, so without this check the empty list below would
  // prove nothing.
  expect(findButton(button)).toBeDefined();
  await press();
  expect(posts).toEqual([]);
  await pass(1000);
  await press();
  // Comparing the whole list also shows that the early press was discarded and not merely delayed,
  // as it would otherwise appear as a second entry.
  expect(posts).toEqual([path]);
});
