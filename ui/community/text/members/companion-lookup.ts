// Finds out whether a user is a companion. The service has no lookup by user, so this pages through its public list.
import { positiveId } from '../../../kit/positive-id.ts';
import { listOf, recordsOf } from '../../../kit/record.ts';
import { type CompanionProfile, companionGet } from '../../../service/companion/companion.ts';

const PAGE_SIZE = 50;
const LAST_PAGE = 100;
const LIFETIME = 60_000;

type CompanionPage = { list?: CompanionProfile[]; total?: number } | null;

interface CompanionLookupCache {
  /** By user id. */
  records: Map<number, CompanionProfile>;
  /** Includes the entries that were skipped as invalid. */
  loadedCount: number;
  nextPage: number;
  total: number;
  expiresAt: number;
  exhausted: boolean;
  /** The page request in flight, shared by all lookups. */
  request?: Promise<void>;
}

const emptyCache = (): CompanionLookupCache => ({
  records: new Map(),
  loadedCount: 0,
  nextPage: 1,
  total: Number.POSITIVE_INFINITY,
  expiresAt: Number.POSITIVE_INFINITY,
  exhausted: false,
});

const getPage = (page: number) =>
  companionGet<CompanionPage>(`/api/coaches?page=${page}&page_size=${PAGE_SIZE}&online_first=false`);

export function createCompanionLookup(get = getPage, now = Date.now) {
  let current = emptyCache();

  async function loadCompanionPage(cache: CompanionLookupCache): Promise<void> {
    const page = cache.nextPage;
    const { list, total = -1 } = (await get(page)) ?? {};
    for (const record of recordsOf(list)) {
      const userId = positiveId(record.user_id);
      if (userId && positiveId(record.id) && !cache.records.has(userId)) cache.records.set(userId, record);
    }
    const { length } = listOf(list);
    cache.loadedCount += length;
    if (Number.isSafeInteger(total) && total >= 0) cache.total = total;
    cache.nextPage = page + 1;
    if (page === 1) cache.expiresAt = now() + LIFETIME;
    cache.exhausted = length < PAGE_SIZE || page >= LAST_PAGE || cache.loadedCount >= cache.total;
  }

  /** Rejects when a page request fails; the next lookup retries that page. */
  return async (userId: string | number): Promise<CompanionProfile | undefined> => {
    const id = positiveId(typeof userId === 'string' ? userId.trim() : userId);
    if (!id) return undefined;
    if (now() >= current.expiresAt) current = emptyCache();
    // A slow lookup keeps the cache that it started with: restarting at each expiry might never finish.
    const cache = current;
    while (!cache.records.has(id) && !cache.exhausted) {
      cache.request ??= loadCompanionPage(cache).finally(() => {
        cache.request = undefined;
      });
      await cache.request;
    }
    return cache.records.get(id);
  };
}

export const findCompanionByUserId = createCompanionLookup();
