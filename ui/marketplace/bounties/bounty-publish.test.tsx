// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { findButton, testRoot } from '../../kit/test-dom.ts';
import { queryClient } from '../../service/query-client.ts';
import { toast } from '../../service/window/toast-store.ts';
import { BountyPublish } from './bounty-publish.tsx';

vi.mock('../../service/window/toast-store.ts');

test('a publication that fails after its dialog was closed is reported in a toast', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async () => Response.json({ code: 0, data: { balance: 10_000 } }));
  let fail = () => {};
  const onPublish = () => new Promise<void>((_, reject) => (fail = () => reject(new Error('余额不足'))));
  const root = testRoot();
  act(() =>
    root.render(
      <QueryClientProvider client={queryClient}>
        <BountyPublish viewerId="1" onPublish={onPublish} onClose={() => {}} />
      </QueryClientProvider>,
    ),
  );
  await act(() => vi.advanceTimersByTimeAsync(10));
  act(() => findButton('托管赏金并发布')?.click());
  act(() => root.render(null));
  await act(async () => fail());
  expect(vi.mocked(toast).mock.calls).toEqual([['error', '余额不足']]);
});
