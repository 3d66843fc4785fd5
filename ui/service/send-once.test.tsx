// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { TimeOutError } from '../kit/flow.ts';
import { testRoot } from '../kit/test-dom.ts';
import { toCompanionApiError } from './companion/companion.ts';
import { queryClient } from './query-client.ts';
import { createOnce, sendOnce, useFailureText } from './send-once.ts';

const unclear = '可能已接单，请先查看订单';
const read = vi.fn(async () => order);
let order = { status: 1 };

beforeEach(() => {
  order = { status: 1 };
  read.mockClear();
  queryClient.clear();
});

/** A request whose answer is that failure, for an order that counts as accepted from status 2 on. */
const accept = (failure: unknown, refresh?: () => Promise<unknown>) =>
  sendOnce({
    send: () => Promise.reject(failure),
    record: { queryKey: ['order'], queryFn: read },
    isDone: ({ status }) => status >= 2,
    refresh,
    unclear,
  });

describe('a request that creates something', () => {
  test.each([
    ['the created entry after a lost answer', { status: 504 }, 'new', 'new'],
    ['the failure if nothing was created', { status: 504 }, undefined, { status: 504 }],
    ['a refusal without looking', { status: 409 }, 'older', { status: 409 }],
  ])('yields %s', async (_, failure, found, outcome) => {
    const created = createOnce<unknown>(
      () => Promise.reject(failure),
      async () => found,
    );
    expect(await created.catch((error: unknown) => error)).toEqual(outcome);
  });
});

const Warning = ({ failure }: { failure: unknown }) => useFailureText(failure);

describe('a request that must not be sent twice', () => {
  test.each([
    ['a refusal', { code: 40_009, message: '状态已变化', status: 409 }, undefined],
    ['a refusal inside a 2xx response', { code: 7, message: '忙' }, undefined],
    ['a refusal without a code', { message: '忙', status: 403 }, undefined],
    ['a 5xx', { message: '请重试', status: 504 }, `${unclear}（服务返回：请重试）`],
    ['a 5xx with a code', { code: 10_005, message: '请重试', status: 504 }, `${unclear}（服务返回：请重试）`],
    ['a 5xx without a message', { status: 500 }, unclear],
    ['a gateway’s page', '<h1>504 Gateway Time-out</h1>', unclear],
    ['a broken connection', new TypeError('Failed to fetch'), unclear],
    ['a timeout', new TimeOutError('No answer'), unclear],
  ])('fails after %s, and only a refusal is certain', async (_, failure, message) => {
    for (const thrown of [failure, toCompanionApiError(failure, '操作失败')]) {
      read.mockClear();
      order = { status: 1 };
      const outcome = await accept(thrown).catch((error: unknown) => error);
      if (message === undefined) expect(outcome).toBe(thrown);
      else expect(outcome).toMatchObject({ name: 'Error', message });
      order = { status: 2 };
      expect(await accept(thrown).catch(() => 'failed')).toEqual(message === undefined ? 'failed' : order);
      expect(read).toHaveBeenCalledTimes(message === undefined ? 0 : 2);
    }
  });

  test('waits at most 15 s for the record, and does not trust a read that began earlier', async () => {
    vi.useFakeTimers();
    const hang = () => new Promise<never>(() => {});
    read.mockImplementationOnce(hang);
    void queryClient.query({ queryKey: ['order'], queryFn: read }).catch(() => {});
    order = { status: 2 };
    const found = accept(new TypeError('Failed to fetch'), hang);
    await vi.advanceTimersByTimeAsync(15_000);
    expect(await found).toEqual(order);

    read.mockImplementationOnce(hang);
    const lost = accept(new TypeError('Failed to fetch')).catch(({ message }) => message);
    await vi.advanceTimersByTimeAsync(15_000);
    expect(await lost).toBe(unclear);
    vi.useRealTimers();
  });

  test('what it may have changed is read again for as long as nothing can show the result', async () => {
    vi.useFakeTimers();
    const refresh = vi.fn(async () => {});
    const send = () => Promise.reject({ status: 504 });
    const failure = await sendOnce({ send, refresh, unclear }).catch((error: unknown) => error);
    const root = testRoot();
    await act(async () => root.render(<Warning failure={failure} />));
    await act(() => vi.advanceTimersByTimeAsync(30_000));
    expect(refresh).toHaveBeenCalledTimes(3);
    await act(async () => root.render(null));
    await vi.advanceTimersByTimeAsync(30_000);
    expect(refresh).toHaveBeenCalledTimes(3);
    vi.useRealTimers();
  });

  test('its warning disappears once a later read shows the result, and stays away', async () => {
    vi.useFakeTimers();
    const failure = await accept({ status: 504 }).catch((error: unknown) => error);
    const page = document.createElement('div');
    await act(async () => testRoot(page).render(<Warning failure={failure} />));
    await act(() => vi.advanceTimersByTimeAsync(10_000));
    expect(page.textContent).toBe(unclear);
    for (const status of [2, 0]) {
      order = { status };
      await act(() => vi.advanceTimersByTimeAsync(15_000));
      expect(page.textContent).toBe('');
    }
    vi.useRealTimers();
  });
});
