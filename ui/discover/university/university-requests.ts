/** Requests for the university directory and for joining a university. Both bypass the shared client. */

import { queryOptions } from '@tanstack/react-query';
import { Turns } from '../../kit/flow.ts';
import { asNumber, readRecord, recordsOf, trimmedText } from '../../kit/record.ts';
import type { Router } from '../../kit/router.ts';
import { getErrorMessage, requireOk } from '../../service/client.ts';
import { fetchInTime } from '../../service/fetch-in-time.ts';
import { guildPath } from '../../service/guild/channel-path.ts';
import { refreshMembership } from '../../service/guild/guild-queries.ts';
import { getToken } from '../../service/session/tokens.ts';
import { settings } from '../../service/settings.ts';
import { toast } from '../../service/window/toast-store.ts';
import { readUniversity, resolveUniversityGuildId, type University } from './university.ts';

const PAGE_SIZE = 100;
/**
 * Limits how many requests run at the same time after the first page.
 */
const PAGES_AT_ONCE = 4;

/**
 * The token is spread last, so it wins over an `Authorization` header in `init`. Without a token
 * no such header is added.
 */
function request(path: string, init: RequestInit & { headers?: Record<string, string> }): Promise<Response> {
  const token = getToken();
  const headers = { ...init.headers, ...(token && { Authorization: `Bearer ${token}` }) };
  return fetchInTime(`${settings.SERVICE_BASE_URL}/api/universities${path}`, { ...init, headers });
}

type PageFetcher = (page: number, pageSize: number) => Promise<{ items?: unknown; total?: unknown } | undefined>;

/**
 * Loads page 1 alone, as only its answer tells how many pages there are, then the others in
 * batches. The next batch starts when the whole previous one has answered.
 */
export async function fetchAllUniversities(fetchPage: PageFetcher) {
  const first = await fetchPage(1, PAGE_SIZE);
  const items = [...recordsOf(first?.items)];
  // A total of 950 gives 10 pages. Without a readable total the first page's own length is used,
  // so up to 100 entries mean that nothing more is loaded.
  const pageCount = Math.ceil((asNumber(first?.total) ?? items.length) / PAGE_SIZE);
  for (let from = 2; from <= pageCount; from += PAGES_AT_ONCE) {
    // The last batch may be shorter: with 10 pages the batches are 2 to 5, 6 to 9, and 10 alone,
    // since 10 - 10 + 1 is 1.
    const length = Math.min(PAGES_AT_ONCE, pageCount - from + 1);
    // `Promise.all` keeps the page order whichever answer comes first. One failed page rejects the
    // whole load, so a partial directory is never returned.
    const pages = await Promise.all(Array.from({ length }, (_, offset) => fetchPage(from + offset, PAGE_SIZE)));
    items.push(...pages.flatMap((page) => recordsOf(page?.items)));
  }
  return items;
}

/** Fetches the whole directory, so that searching needs no request. */
export const universitiesQuery = queryOptions({
  queryKey: ['universities', 'discover'],
  async queryFn({ signal }) {
    const items = await fetchAllUniversities(async (page, pageSize) => {
      const response = await request(`?page=${page}&page_size=${pageSize}`, { signal });
      const { ok, status } = response;
      // Checked before the body is parsed, so an HTML error page gives this message and not a JSON
      // syntax error.
      if (!ok) throw { status, message: `高校列表加载失败 (${status})` };
      return readRecord(requireOk(JSON.parse(await response.text())));
    });
    return items.map(readUniversity);
  },
  staleTime: 300_000,
  // The directory shows its own error state.
  meta: { silent: true },
});

/** The response may also contain the guild's id; see `resolveUniversityGuildId`. */
interface UniversityJoinResult {
  membership_scope?: unknown;
  membership_label?: unknown;
}

/**
 * Throws if the status isn't OK or the answer has a code other than zero. An OK answer that can't
 * be read as a record still counts as joined, with no details.
 */
async function requestJoin(id: string): Promise<UniversityJoinResult | undefined> {
  const response = await request(`/${encodeURIComponent(id)}/join`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
  });
  const answer = readRecord(await response.text());
  if (!response.ok || answer?.code) {
    // A refusal with an OK status and no message throws an empty one, which leaves the wording to
    // the fallback in `joinUniversityCommunity`.
    throw new Error(trimmedText(answer?.message) || (response.ok ? '' : `高校社区加入失败 (${response.status})`));
  }
  return readRecord(answer?.data);
}

/**
 * Shared by all calls: taking a new turn makes the earlier ones stale.
 */
const joins = new Turns();

/** Joins and opens the university's guild; returns whether the guild was opened. */
export async function joinUniversityCommunity(
  { id, name, guildId }: University,
  router: Pick<Router, 'get' | 'push'>,
): Promise<boolean> {
  if (!guildId) return false;
  const turn = joins.next();
  try {
    const joined = await requestJoin(id);
    // Comes before the stale check, since the user has joined by now even if the guild won't be
    // opened.
    void refreshMembership();
    // Don't navigate if the user has pressed another university or left the page meanwhile.
    if (turn.stale || router.get().pattern !== '/discover') return false;
    const isVisitor = joined?.membership_scope === 'verified_guest';
    const label = trimmedText(joined?.membership_label);
    if (isVisitor) toast('success', '外校访客身份进入');
    else if (label) toast('success', `已以${label}身份进入${name}`);
    const query = isVisitor ? `?university_visitor=1&university_name=${encodeURIComponent(name)}` : '';
    // The id in the answer wins over the one from the directory.
    void router.push(guildPath(resolveUniversityGuildId(joined) ?? guildId) + query);
    return true;
  } catch (error) {
    toast('error', getErrorMessage(error, '进入高校服务器失败，请稍后再试'));
    return false;
  }
}
