// @vitest-environment happy-dom
import { onlineManager, QueryObserver } from '@tanstack/react-query';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { sleep } from '../kit/flow.ts';
import { getApiShopItemsInfiniteOptions, getApiShopItemsQueryKey } from './operations/shop.ts';
import { queryClient, readLatest } from './query-client.ts';
import { currentUserQuery, setUser } from './session/current-user.ts';
import { dismiss, dismissNetwork, toast, toasts } from './window/toast-store.ts';

const shown = () => toasts.get().map(({ message }) => message);

describe('query client and toasts', () => {
  it('reports a failure once until the query succeeds, and not when it has data or is silent', async () => {
    // No status: a refusal inside a 2xx response, which isn't retried either.
    const fail = { code: 1, message: '满员' };
    let outcomes: (string | typeof fail)[] = [];
    const ask = async (key: string, silent = false) => {
      const queryFn = async () => {
        const outcome = outcomes.shift();
        if (typeof outcome === 'string') return outcome;
        throw outcome;
      };
      await queryClient.prefetchQuery({ queryKey: [key], queryFn, meta: { silent } });
      return shown();
    };
    outcomes = [fail, fail, fail, 'rooms', fail];
    // The start-up prefetch is silent; a screen whose own fetch then fails must report it.
    expect(await ask('rooms', true)).toEqual([]);
    expect(await ask('rooms')).toEqual(['满员']);
    expect(await ask('rooms')).toEqual(['满员']);
    await ask('rooms');
    expect(await ask('rooms')).toEqual(['满员']);
    expect(outcomes).toEqual([]);
  });

  it('loads what a screen still misses after an outage, but asks no second time after a refusal', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    // A gateway's code inside a 2xx response, which has no status.
    const answers = { friends: { code: 502 }, rooms: { status: 403 } };
    const asked: string[] = [];
    for (const [key, failure] of Object.entries(answers)) {
      const queryFn = async () => {
        asked.push(key);
        if (asked.length < 5) throw failure;
        return key;
      };
      const screen = new QueryObserver(queryClient, { queryKey: ['outage', key], queryFn, meta: { silent: true } });
      onTestFinished(screen.subscribe(() => {}));
    }
    await vi.advanceTimersByTimeAsync(10_000);
    expect(asked).toEqual(['friends', 'rooms', 'friends', 'friends']);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(asked.slice(4)).toEqual(['friends']);
  });

  it('reads the latest record at once, also while an earlier fetch waits for the network', async () => {
    onlineManager.setOnline(false);
    onTestFinished(() => onlineManager.setOnline(true));
    const queryFn = vi.fn(async () => '新').mockRejectedValueOnce({ status: 502 });
    const record = { queryKey: ['record'], queryFn };
    queryClient.setQueryData(record.queryKey, '旧');
    void queryClient.prefetchQuery({ ...record, retry: 1, retryDelay: 0 });
    await vi.waitFor(() => expect(queryClient.getQueryState(record.queryKey)?.fetchStatus).toBe('paused'));
    expect(await readLatest(record)).toBe('新');
  });

  it('takes the known record when the latest one takes longer than 2 s, and cancels that request', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const signals: AbortSignal[] = [];
    const queryFn = ({ signal }: { signal: AbortSignal }) => {
      signals.push(signal);
      return sleep(5000).then(() => '新');
    };
    queryClient.setQueryData(['slow record'], '旧');
    const outcomes = Promise.all(['slow record', 'unknown'].map((key) => readLatest({ queryKey: [key], queryFn })));
    await vi.advanceTimersByTimeAsync(2000);
    expect(await outcomes).toEqual(['旧', undefined]);
    expect(signals.map(({ aborted }) => aborted)).toEqual([true, true]);
    await vi.advanceTimersByTimeAsync(5000);
    expect(queryClient.getQueryData(['slow record'])).toBe('旧');
  });

  it('reads the latest record also when the screen is left meanwhile', async () => {
    const queryFn = vi.fn(({ signal }: { signal: AbortSignal }) => sleep(10, { signal }).then(() => '新'));
    const record = { queryKey: ['left'], queryFn };
    queryClient.setQueryData(record.queryKey, '旧');
    const leave = new QueryObserver(queryClient, { ...record, staleTime: Infinity }).subscribe(() => {});
    const latest = readLatest(record);
    await vi.waitFor(() => expect(queryFn).toHaveBeenCalled(), { interval: 1 });
    leave();
    expect(await latest).toBe('新');
  });

  it.each([
    ['a refusal', () => Response.json({ code: 7, message: '繁忙', data: null })],
    ['a proxy’s page', () => new Response('<html>', { headers: { 'Content-Type': 'text/html' } })],
  ])('keeps cached data when a 2xx response holds %s', async (_, respond) => {
    vi.stubGlobal('fetch', async () => respond());
    onTestFinished(() => void vi.unstubAllGlobals());
    setUser({ id: 1, nickname: '夜航船' });
    await queryClient.prefetchQuery({ ...currentUserQuery, staleTime: 0, retry: false });
    expect(queryClient.getQueryState(currentUserQuery.queryKey)).toMatchObject({
      status: 'error',
      data: { data: { id: 1 } },
    });
  });

  it('an operation’s query key matches its infinite queries', () => {
    const { queryKey } = getApiShopItemsInfiniteOptions({ query: { page_size: 10 } });
    queryClient.setQueryData(queryKey, { pages: [], pageParams: [] });
    expect(queryClient.getQueriesData({ queryKey: getApiShopItemsQueryKey() })).toHaveLength(1);
  });

  it('a toast lasts for its lifetime, and a single network notice until the network returns', () => {
    for (const { id } of toasts.get()) dismiss(id);
    vi.useFakeTimers();
    toast('success', '已保存');
    toast('info', '久一点', 6000);
    toast('network', '断');
    toast('network', '又断');
    expect(shown()).toEqual(['已保存', '久一点', '断']);
    vi.advanceTimersByTime(3000);
    expect(shown()).toEqual(['久一点', '断']);
    vi.advanceTimersByTime(3000);
    expect(shown()).toEqual(['断']);
    dismissNetwork();
    expect(shown()).toEqual([]);
  });
});
