/*
 * Runs the pager against a mocked source that delivers a page, fails once and then delivers the
 * last page.
 */
import { describe, expect, test, vi } from 'vitest';
import { createFeedPager } from './feed-pager.ts';

describe('the feed pager', () => {
  test('requests one page at a time, retries a failed one and stops at the end', async () => {
    const list = [{ id: 'feed-1-1', userName: 'A', itemName: 'B', avatarUrl: '' }];
    const fetchPage = vi
      .fn()
      .mockResolvedValueOnce({ list, hasMore: true })
      .mockRejectedValueOnce(new Error('offline'))
      .mockResolvedValueOnce({ list, hasMore: false });
    const pager = createFeedPager(fetchPage);
    const { loadMore } = pager.get();
    // The second call of each round must be ignored while the first is loading. The fourth round
    // requests nothing, because hasMore is false by then.
    for (let round = 0; round < 4; round += 1) await Promise.all([loadMore(), loadMore()]);
    expect(fetchPage.mock.calls.flat()).toEqual([1, 2, 2]);
    expect(pager.get()).toMatchObject({ list: [...list, ...list], hasMore: false, loading: false });
  });
});
