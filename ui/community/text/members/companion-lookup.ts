// Whether a user is a companion. The service can't be asked by user, so its public list is read page by page.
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
  /** Also counts the entries that were of no use. */
  loadedCount: number;
  nextPage: number;
  total: number;
  expiresAt: number;
  exhausted: boolean;
  /** The page on its way, for which all lookups wait. */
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

  /** Fails when a page does; the next lookup asks for that page again. */
  return async (userId: string | number): Promise<CompanionProfile | undefined> => {
    const id = positiveId(typeof userId === 'string' ? userId.trim() : userId);
    if (!id) return undefined;
    if (now() >= current.expiresAt) current = emptyCache();
    // A slow lookup ends on the cache that it began with: starting anew at each expiry might never end.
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
