// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { type Router, RouterProvider } from '../../kit/router.ts';
import { testRoot } from '../../kit/test-dom.ts';
import { queryClient } from '../../service/query-client.ts';
import { fillBountyPublishers } from '../bounties/bounty.ts';
import { BountiesPane } from './bounties-pane.tsx';
import { companionRole } from './companion-role.ts';
import { fetchServiceBounties } from './list-queries.ts';

afterEach(() => vi.unstubAllGlobals());

describe('companionRole', () => {
  test.each([
    [undefined, { code: 30004 }, '陪玩入驻', 'join'],
    [{ status: 1 }, { code: 500 }, '重试身份状态', undefined],
    [{ status: 1 }, null, '陪玩后台', 'dashboard'],
    [{ status: 0 }, null, '入驻进度', 'application'],
    [{ status: 2, reject_reason: '照片不清晰' }, null, '重新申请', 'join'],
    [{ status: 3, reject_reason: '已停用' }, null, '重新申请', 'application'],
    [{ status: 2 }, null, '联系客服', 'application'],
  ])('for %j and the failure %j', (profile, error, label, type) => {
    const role = companionRole(profile && { id: 1, user_id: 2, ...profile }, error);
    expect([role.label, role.view?.type]).toEqual([label, type]);
  });
});

describe('the bounty list', () => {
  /** Every page has these rewards. */
  const REWARDS = [4999, 5000, 5000, 7000, 7000, 7000, 7000, 7000, 7000, 10_000, 10_001, 20_000];

  test.each([
    ['', 120, 12, 1],
    ['mid', 120, 12, 2],
    ['low', 120, 5, 5],
    ['high', 24, 4, 2],
  ])('with the reward range "%s" and %i bounties shows %i from %i pages', async (rewardRange, total, rows, pages) => {
    let read = 0;
    vi.stubGlobal('fetch', async () => {
      read += 1;
      const list = REWARDS.map((reward_amount, index) => ({ id: read * 100 + index, reward_amount }));
      return Response.json({ code: 0, data: { list, total } });
    });
    const { list } = await queryClient.fetchQuery(
      fetchServiceBounties({ rewardRange, game: '', sort: '', type: '', time: '' }),
    );
    expect([list.length, read]).toEqual([rows, pages]);
  });

  test('looks up each publisher once, and ignores failures and mismatched records', async () => {
    const lookUp = vi.fn(async (id: number) =>
      id === 3 ? Promise.reject() : { id: 1, nickname: '阿飞', avatar: 'a' },
    );
    const rows = [1, 1, 2, 3].map((user_id, id) => ({ id, user_id, status: 0 }));
    const filled = await fillBountyPublishers(rows, lookUp);
    expect(filled.map((row) => row.publisher_nickname)).toEqual(['阿飞', '阿飞', undefined, undefined]);
    expect(lookUp).toHaveBeenCalledTimes(3);
  });
});

test('a linked bounty that failed to open is not opened later over another dialog', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const asked = vi.fn();
  vi.stubGlobal('fetch', async ({ url }: Request) => {
    if (url.endsWith('/api/bounties/7')) asked();
    return Response.json({}, { status: 502 });
  });
  const router = { subscribe: () => () => {} } as unknown as Router;
  act(() =>
    testRoot().render(
      <RouterProvider value={router}>
        <QueryClientProvider client={queryClient}>
          <BountiesPane active requestedId={7} />
        </QueryClientProvider>
      </RouterProvider>,
    ),
  );
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  expect(asked).toHaveBeenCalledOnce();
});
