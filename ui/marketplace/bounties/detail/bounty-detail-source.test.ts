// @vitest-environment happy-dom
import { InfiniteQueryObserver, QueryObserver } from '@tanstack/react-query';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { queryClient } from '../../../service/query-client.ts';
import { toasts } from '../../../service/window/toast-store.ts';
import type { Bounty } from '../bounty.ts';
import { applicationsOf, BountyDetailSource } from './bounty-detail-source.ts';
import { checkAction, gatedPermissions } from './detail-rules.ts';

const bounty = (status: number, more: Partial<Bounty> = {}): Bounty => ({ id: 7, user_id: 1, status, ...more });
const applications = [0, 2].map((status) => ({ id: 10 + status, user_id: 2, status, message: '选我' }));

describe('the rules of the detail', () => {
  test.each([
    ['ahead', '2030-01-02T00:00:00Z', true, true],
    ['absent', '', true, true],
    ['reached', '2030-01-01T00:00:00Z', true, false],
    ['unreadable', 'soon', true, false],
    ['in the future, during a fetch', '2030-01-02T00:00:00Z', false, false],
  ])('applying and selecting with a deadline that is %s', (_, application_deadline, ready, allowed) => {
    const of = (viewer: string) =>
      gatedPermissions(bounty(0, { application_deadline }), viewer, { ready, now: Date.UTC(2030, 0) });
    expect(of('1')).toMatchObject({ owner: true, canSelect: allowed, canClose: ready });
    expect(of('2').canApply).toBe(allowed);
  });

  test.each([
    ['close', {}, { viewerId: '2' }, '仅悬赏发布者'],
    ['close', {}, { record: undefined }, '仅悬赏发布者'],
    ['close', {}, { syncing: true }, '正在同步'],
    ['complete', {}, { record: bounty(3) }, '不支持此操作'],
    ['select', { application_id: 12 }, {}, '最新报名列表'],
    ['select', { application_id: 99 }, {}, '最新报名列表'],
    ['select', { application_id: 10 }, { record: bounty(0, { selected_application_id: 12 }) }, '最新报名列表'],
    ['arbitrate', { reason: ' 三个字 ' }, { record: bounty(4) }, '4 至 1000'],
  ] as const)('refuses %s of %j with %j', (action, body, known, refusal) => {
    const knowledge = { record: bounty(0), viewerId: '1', syncing: false, applications, ...known };
    expect(checkAction(action, body, knowledge)).toEqual({ refusal: expect.stringContaining(refusal) });
  });
});

describe('BountyDetailSource', () => {
  /** Pending requests; aborting one doesn't prevent its response. */
  let waiting: { path: string; answer: (response: Response) => void }[];
  let stops: (() => void)[];
  const paths = () => waiting.map(({ path }) => path).sort();
  const pass = (ms = 1) => vi.advanceTimersByTimeAsync(ms);

  async function answer(path: string, data: unknown, more = {}) {
    await pass();
    const place = waiting.findIndex((request) => request.path === path);
    expect(place, `a request for "${path}"`).not.toBe(-1);
    waiting.splice(place, 1)[0]?.answer(Response.json({ code: 0, data, ...more }));
    await pass();
  }

  /** Subscribes to a source as the hook does. */
  async function show(record: Bounty, viewerId = '1') {
    const source = new BountyDetailSource(7, viewerId);
    const detail = new QueryObserver(queryClient, source.detailQuery());
    const list = new InfiniteQueryObserver(queryClient, source.applicantsQuery());
    const update = () => {
      detail.setOptions(source.detailQuery());
      list.setOptions(source.applicantsQuery());
    };
    const hide = source.show();
    stops.push(
      hide,
      source.actions.state.subscribe(update),
      detail.subscribe(update),
      list.subscribe(() => {}),
    );
    await answer('', record);
    await answer(viewerId === '1' ? '/applications' : '/applicants?page=1&page_size=20', {
      list: applications,
      total: 21,
    });
    return { source, detail, list, hide };
  }

  beforeEach(() => {
    [waiting, stops] = [[], []];
    vi.useFakeTimers();
    vi.stubGlobal(
      'fetch',
      ({ url }: Request) => new Promise((answer) => waiting.push({ path: url.split('/bounties/7')[1] ?? url, answer })),
    );
  });
  afterEach(() => {
    for (const stop of stops) stop();
    queryClient.clear();
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });

  test('runs one action at a time, and ignores a fetch that started before its success', async () => {
    const { source, detail } = await show(bounty(0, { publisher_nickname: '小满' }));
    const selecting = source.perform('select', { application_id: 10 });
    expect(await source.perform('close')).toBe(false);
    void detail.refetch();
    await answer('/select', bounty(3, { publisher_nickname: '' }));
    await answer('', bounty(0));
    expect(detail.getCurrentResult().data).toMatchObject({ status: 3, publisher_nickname: '小满' });
    expect(source.actions.state.get().pending).toBe('select');

    await answer('/applications', { list: applications });
    await answer('', null);
    expect(await selecting).toBe(true);
    expect(source.actions.state.get()).toEqual({ pending: '', notice: '已选定接单者，请确认开启任务。' });
    expect(await source.perform('start')).toBe(false);
    expect(source.actions.state.get().failure).toMatchObject({ message: '正在同步悬赏状态，请稍后重试。' });
  });

  test('shows a rejection at once, and stays pending until both refetches have ended', async () => {
    const { source } = await show(bounty(4));
    const completing = source.perform('complete');
    await answer('/complete', null, { code: 400, message: '状态已变化' });
    await answer('', bounty(2));
    expect(source.actions.state.get()).toMatchObject({ pending: 'complete', failure: { message: '状态已变化' } });
    await answer('/applications', { list: [] });
    expect(await completing).toBe(false);
    expect(source.actions.state.get()).toMatchObject({ pending: '', failure: { message: '状态已变化' } });
  });

  test('polls a live bounty, but not during an action or after its end', async () => {
    const { source } = await show(bounty(0));
    await pass(15_000);
    await answer('', bounty(0));
    expect(await source.perform('select', { application_id: 10 })).toBe(false);
    await answer('/applications', { list: applications });
    void source.perform('close');
    await pass(20_000);
    expect(paths()).toEqual(['/close']);
    await answer('/close', bounty(1));
    await answer('', bounty(1));
    await answer('/applications', { list: applications });
    await pass(60_000);
    expect(paths()).toEqual([]);
  });

  test("shows a late failure as a toast, and neither it nor the applicants' messages to the next viewer", async () => {
    const first = await show(bounty(3));
    void first.source.perform('start');
    first.hide();
    const second = await show(bounty(3), '2');
    await answer('/start', null, { code: 400, message: '太晚了' });
    expect(toasts.get()).toMatchObject([{ type: 'error', message: '太晚了' }]);
    await answer('', bounty(3));
    await answer('/applications', { list: applications });
    expect(second.source.actions.state.get()).toEqual({ pending: '', notice: '' });
    expect(await first.source.perform('start')).toBe(false);
    expect(paths()).toEqual([]);
    const { data, hasNextPage } = second.list.getCurrentResult();
    expect([applicationsOf(data).map(({ message }) => message), hasNextPage]).toEqual([[undefined, undefined], true]);
  });
});
