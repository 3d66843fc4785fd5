// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { getApiShopItemsInfiniteOptions, getApiShopItemsQueryKey } from './operations/shop.ts';
import { queryClient } from './query-client.ts';
import { dismiss, dismissNetwork, toast, toasts } from './window/toast-store.ts';

const shown = () => toasts.get().map(({ message }) => message);

it('tells of a failure once until the query succeeds again, and never beside data or when somebody else does', async () => {
  // Without a status: refused inside a 2xx answer, which isn't worth another try either.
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
  // The start fetches ahead in silence; the screen that then fails as well has to say so.
  expect(await ask('rooms', true)).toEqual([]);
  expect(await ask('rooms')).toEqual(['满员']);
  expect(await ask('rooms')).toEqual(['满员']);
  await ask('rooms');
  expect(await ask('rooms')).toEqual(['满员']);
  expect(outcomes).toEqual([]);
});

it('finds every page list under the key of its operation', () => {
  const { queryKey } = getApiShopItemsInfiniteOptions({ query: { page_size: 10 } });
  queryClient.setQueryData(queryKey, { pages: [], pageParams: [] });
  expect(queryClient.getQueriesData({ queryKey: getApiShopItemsQueryKey() })).toHaveLength(1);
});

it('keeps each toast for its time, and one notice of the network until it is back', () => {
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
