// @vitest-environment happy-dom
// Buttons that spend money or move an order on: a press soon after the last one was meant for what showed before.
import { QueryClientProvider } from '@tanstack/react-query';
import { act, type ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ExchangePurchasePanel } from '../energy/shop/exchange-purchase-panel.tsx';
import { normalizeShopItem, type ShopItemView } from '../energy/shop/shop-item.ts';
import { sleep } from '../kit/flow.ts';
import { type Router, RouterProvider } from '../kit/router.ts';
import { findButton, testRoot, typeInto } from '../kit/test-dom.ts';
import { BountyManage } from '../marketplace/bounties/bounty-manage.tsx';
import { BountyPublish } from '../marketplace/bounties/bounty-publish.tsx';
import { publishBounty } from '../marketplace/bounties/bounty-requests.ts';
import { CustomerOrder } from '../marketplace/orders/customer-order.tsx';
import { OrderEvidenceSection } from '../marketplace/orders/order-evidence-section.tsx';
import { CompanionEarnings } from '../marketplace/workspace/companion-earnings.tsx';
import { CompanionOrdersPanel } from '../marketplace/workspace/companion-orders-panel.tsx';
import { OrderStatus } from '../service/companion/companion-order.ts';
import { queryClient, refreshQueries } from '../service/query-client.ts';

const { PendingAccept, InService, PendingConfirm, Completed } = OrderStatus;
const ignore = async () => {};

/** What the service answers to every GET. */
let data: object;
/**
 * Paths of the requests other than GET, in the order sent. A press that was swallowed leaves no
 * entry, which is what the tests check.
 */
let posts: string[];

// With fake timers, the delay of an answer and the time between two presses pass only when a test
// advances them.
beforeEach(() => {
  vi.useFakeTimers();
  posts = [];
  // A GET reads `data` when it is asked, so a test can swap the record between two loads; the
  // features path gets an empty list instead. Other methods are recorded first and fail with 504
  // after 5 ms, which leaves the screen not knowing whether the service did the work.
  vi.stubGlobal('fetch', async ({ method, url }: Request) => {
    const { pathname } = new URL(url);
    if (method === 'GET') return Response.json({ code: 0, data: pathname === '/api/features' ? [] : data });
    posts.push(pathname);
    await sleep(5);
    return Response.json({ message: '请重试' }, { status: 504 });
  });
});
// The query client is shared by the whole module, and several cases use order 1 or bounty 1.
// Without clearing, a test could start from the record cached by the one before.
afterEach(() => {
  queryClient.clear();
  vi.useRealTimers();
});

/**
 * Advancing inside act lets React apply the updates that timers and answers cause before the test
 * looks at the page.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

/**
 * Renders the screen and allows 10 ms for its first load. The router is an empty object, so a
 * screen that calls one of its functions during a test would throw.
 */
async function show(screen: ReactNode) {
  act(() =>
    testRoot().render(
      <RouterProvider value={{} as Router}>
        <QueryClientProvider client={queryClient}>{screen}</QueryClientProvider>
      </RouterProvider>,
    ),
  );
  await pass(10);
}

/**
 * Looks for the button by name and then by aria-label. The check for null matters: the optional
 * click would otherwise do nothing for a missing button, and a test expecting no request would
 * pass for the wrong reason. The final 10 ms outlast the 5 ms an answer takes.
 */
async function press(name: string) {
  const button = findButton(name) ?? document.querySelector<HTMLElement>(`[aria-label="${name}"]`);
  expect(button).not.toBeNull();
  await act(async () => button?.click());
  await pass(10);
}

/**
 * The service answers with `before` for the first load and with `after` for the refresh. `path` is
 * the single request that the later press must send.
 */
interface Moved {
  name: string;
  screen: ReactNode;
  before: object;
  after: object;
  /** The button that has taken the place of another. */
  button: string;
  path: string;
}

const waiting = (id: number) => ({ id, status: PendingAccept });
const evidence = (id: number) => ({ id, object_key: 'a.png', can_delete: true });

// In the two list cases entry 2 stands first and then disappears, so the button in its place now
// acts on entry 1, as the expected paths show.
test.each<Moved>([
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
    name: 'a deleted picture leaves its place to the next',
    screen: <OrderEvidenceSection orderId={1} status={PendingConfirm} />,
    before: [evidence(2), evidence(1)],
    after: [evidence(1)],
    button: '删除这张凭证',
    path: '/api/orders/1/evidence/1',
  },
  {
    name: 'a bounty that has started can no longer be closed, but paid',
    screen: <BountyManage taskId={1} viewerId="7" onClose={ignore} />,
    before: { id: 1, user_id: 7, status: 3 },
    after: { id: 1, user_id: 7, status: 4 },
    button: '标记任务完成',
    path: '/api/bounties/1/complete',
  },
])('$name: only a later press is meant for that', async ({ screen, before, after, button, path }) => {
  data = before;
  await show(screen);
  // The new record must be in place before the refresh, or the reload would fetch the old one
  // again.
  data = after;
  // The promise is not awaited, because anything in it that waits for a timer can go on only in
  // the `pass` that follows.
  await act(async () => void refreshQueries([]));
  await pass(10);
  // This press comes about 10 ms after the change and must send nothing. The same press a good
  // second later must go through, which shows that the button was held back and not disabled for
  // good.
  await press(button);
  expect(posts).toEqual([]);
  await pass(1000);
  await press(button);
  expect(posts).toEqual([path]);
});

/**
 * The cost of 200 is the number in the button name of the purchase case, and the balance of 1000
 * given there covers it.
 */
const frame = normalizeShopItem({ id: 1, points_cost: 200 }) as ShopItemView;
/**
 * Used both as the prop of the earnings screen and as the answer to its requests, so a reload does
 * not change the balance.
 */
const dashboard = { balance: 5000 };

interface Unanswered {
  name: string;
  screen: ReactNode;
  record: object;
  button: string;
}

test.each<Unanswered>([
  {
    name: 'a purchase',
    screen: <ExchangePurchasePanel item={frame} onClose={ignore} />,
    record: { balance: { balance: 1000 } },
    button: '200 购买',
  },
  {
    name: 'a withdrawal',
    screen: <CompanionEarnings dashboard={dashboard} onChanged={ignore} />,
    record: dashboard,
    button: '提交提现申请',
  },
  {
    name: 'a publication',
    screen: <BountyPublish onPublish={publishBounty} onClose={ignore} />,
    record: { balance: 10_000 },
    button: '托管赏金并发布',
  },
  {
    name: 'a confirmation',
    screen: <CustomerOrder id={1} />,
    record: { id: 1, status: PendingConfirm },
    button: '确认服务完成',
  },
])('$name without an answer is not sent again by the next impatient press', async ({ screen, record, button }) => {
  data = record;
  await show(screen);
  // Every input in a form gets 20; a screen without a form skips the loop.
  for (const field of document.querySelectorAll('form input')) typeInto(field, '20');
  // The 504 arrives within the 10 ms that `press` waits, so the notice asking the user to check
  // first is already visible. The second press follows at once and must not add a request. After
  // another 1000 ms a press counts as deliberate and sends the second one.
  await press(button);
  expect(document.body.textContent).toMatch(/可能.*请先.*查看/);
  await press(button);
  expect(posts).toHaveLength(1);
  await pass(1000);
  await press(button);
  expect(posts).toHaveLength(2);
});
