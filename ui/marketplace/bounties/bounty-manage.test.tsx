// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { findButton, testRoot } from '../../kit/test-dom.ts';
import { queryClient } from '../../service/query-client.ts';
import { BountyManage } from './bounty-manage.tsx';

test.each([
  ['its publisher', '7', true],
  ['another user', '8', false],
  ['a user who isn’t known yet', undefined, false],
])('a bounty opened by %s', async (_case, viewerId, manages) => {
  queryClient.clear();
  const read: string[] = [];
  vi.stubGlobal('fetch', async ({ url }: Request) => {
    read.push(new URL(url).pathname);
    return Response.json({ code: 0, data: { id: 3, user_id: 7, status: 0, title: '找打野', list: [] } });
  });
  const root = testRoot();
  act(() =>
    root.render(
      <QueryClientProvider client={queryClient}>
        <BountyManage taskId={3} viewerId={viewerId} onClose={() => {}} />
      </QueryClientProvider>,
    ),
  );
  await act(() => vi.waitFor(() => expect(findButton('关闭')).toBeDefined()));
  expect(read.includes('/api/bounties/3/applications')).toBe(manages);
  expect(document.body.textContent.includes('任务操作')).toBe(manages);
  expect(document.body.textContent.includes('仅悬赏发布者可以管理此任务。')).toBe(!manages);
});
