/*
 * Pages through the shop's feed and collects its records in a store that components subscribe to.
 * Raw entries become display records with fallback texts, createFeedPager appends page after page,
 * and useShopFeedPager gives each component its own pager and loads the first page on mount.
 */
import { useEffect, useState } from 'react';
import { recordsOf, textOf } from '../../kit/record.ts';
import { createStore, type Observable, useStore } from '../../kit/store.ts';
import { answerOf } from '../../service/client.ts';
import { getApiShopFeed } from '../../service/operations/shop.ts';
import { avatarUrl, cdnUrl } from '../../service/pictures/cdn-url.ts';
import type { ShopFeedEntry } from '../../service/points/shop.ts';

const PAGE_SIZE = 8;

export interface ShopFeedRecord {
  id: string;
  userName: string;
  itemName: string;
  avatarUrl: string;
  itemIconUrl?: string;
}

interface FeedPage {
  list: ShopFeedRecord[];
  hasMore: boolean;
}

export interface ShopFeedPager extends FeedPage {
  loading: boolean;
  loadMore: () => Promise<void>;
}

const recordOf = (entry: ShopFeedEntry): ShopFeedRecord => ({
  id: `feed-${textOf(entry.id)}-${textOf(entry.user_id)}`,
  userName: textOf(entry.nickname) || 'ZOVO用户',
  itemName: textOf(entry.item_name) || '神秘商品',
  avatarUrl: avatarUrl(entry.avatar),
  itemIconUrl: cdnUrl(entry.image_url) || undefined,
});

async function fetchShopFeedPage(page: number): Promise<FeedPage> {
  const list = recordsOf(await answerOf(getApiShopFeed({ query: { page, page_size: PAGE_SIZE } }))).map(recordOf);
  // A full page of 8 means that more may follow. With 16 entries in total, an empty third page
  // ends the feed.
  return { list, hasMore: list.length >= PAGE_SIZE };
}

/** Fetches one page at a time. A failure is silent, and the next call retries the same page. */
export function createFeedPager(fetchPage = fetchShopFeedPage): Observable<ShopFeedPager> {
  // Grows only after a page has arrived, so a failed page keeps its number for the retry.
  let received = 0;
  const pager = createStore<ShopFeedPager>({ list: [], hasMore: true, loading: false, loadMore });

  async function loadMore() {
    // Taken before loading is set, so writing it back clears loading on success and on failure
    // alike. No records get lost, because the guard below keeps a second call from changing the
    // list meanwhile.
    const before = pager.get();
    if (before.loading || !before.hasMore) return;
    pager.set({ ...before, loading: true });
    try {
      const { list, hasMore } = await fetchPage(received + 1);
      received += 1;
      pager.set({ ...before, list: [...before.list, ...list], hasMore });
    } catch {
      pager.set(before);
    }
  }
  return pager;
}

export function useShopFeedPager(): ShopFeedPager {
  const [pager] = useState(() => createFeedPager());
  // void drops the promise, which React would otherwise take for the effect's cleanup.
  useEffect(() => void pager.get().loadMore(), [pager]);
  return useStore(pager);
}
