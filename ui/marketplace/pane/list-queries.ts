/** The filters and queries of the marketplace's two lists. */
import { keepPreviousData, queryOptions } from '@tanstack/react-query';
import { pageCount } from '../../kit/controls/pager.tsx';
import { recordsOf } from '../../kit/record.ts';
import {
  type CompanionProfile,
  companionQuery,
  companionRead,
  type PagedList,
} from '../../service/companion/companion.ts';
import { serviceGameName } from '../../service/companion/service-games.ts';
import { queryClient } from '../../service/query-client.ts';
import { getToken } from '../../service/session/tokens.ts';
import { type Bounty, fillBountyPublishers, type Publisher } from '../bounties/bounty.ts';
import { LIST_POLL_MS } from '../orders/order-queries.ts';

export const PAGE_SIZE = 12;

export const COMPANION_SORT_OPTIONS = [
  { value: 'latest', label: '综合排序', sent: '' },
  { value: 'price', label: '价格从低到高', sent: 'price_hour' },
  { value: 'rating', label: '评分优先', sent: 'avg_score' },
  { value: 'orders', label: '订单优先', sent: 'total_orders' },
];

export const BOUNTY_SORT_OPTIONS = [
  { value: 'latest', label: '最新发布', sent: '' },
  { value: 'reward', label: '悬赏最高', sent: 'reward_amount' },
  { value: 'deadline', label: '即将截止', sent: 'application_deadline' },
];

export const BOUNTY_TIME_OPTIONS = [
  { value: '', label: '服务时间', sent: '' },
  { value: 'today', label: '今天', sent: '今天' },
  { value: 'tomorrow', label: '明天', sent: '明天' },
];

export const REWARD_RANGE_OPTIONS = [
  { value: '', label: '赏金范围' },
  { value: 'low', label: '50 元以下' },
  { value: 'mid', label: '50–100 元' },
  { value: 'high', label: '100 元以上' },
];

const sentFor = (options: { value: string; sent: string }[], chosen: string) =>
  options.find(({ value }) => value === chosen)?.sent ?? '';

/** The query parameters that are set, each with its "&". */
const optional = (parameters: Record<string, string>) =>
  Object.entries(parameters)
    .map(([name, value]) => value && `&${name}=${encodeURIComponent(value)}`)
    .join('');

const polled = { placeholderData: keepPreviousData, refetchInterval: LIST_POLL_MS };

export interface CompanionFilter {
  /** The id of a built-in game, or a name. */
  game: string;
  gender: string;
  sort: string;
  onlineFirst: boolean;
  page: number;
}

export function fetchServiceCoaches({ game, gender, sort, onlineFirst, page }: CompanionFilter) {
  const order = `online_first=${onlineFirst}&sort=${sentFor(COMPANION_SORT_OPTIONS, sort)}`;
  return queryOptions({
    ...companionQuery<PagedList<CompanionProfile>>(
      ['service-coaches', game, page, PAGE_SIZE, gender, sort, onlineFirst],
      `/api/coaches?page=${page}&page_size=${PAGE_SIZE}&${order}${optional({ game: serviceGameName(game), gender })}`,
    ),
    ...polled,
  });
}

export interface BountyFilter {
  game: string;
  rewardRange: string;
  sort: string;
  type: string;
  time: string;
}

const rangeOf = ({ reward_amount: cents = 0 }: Bounty) => (cents < 5000 ? 'low' : cents <= 10_000 ? 'mid' : 'high');

/** The service can't filter by reward, so the client does, fetching up to this many pages to fill its one page. */
const MOST_PAGES = 5;

async function readBounties({ game, rewardRange, sort, type, time }: BountyFilter, signal: AbortSignal) {
  const filters = optional({
    game: serviceGameName(game),
    service_type: type,
    time: sentFor(BOUNTY_TIME_OPTIONS, time),
    sort: sentFor(BOUNTY_SORT_OPTIONS, sort),
  });
  // Deduplicated by id: a bounty published meanwhile pushes a row onto the next page.
  const rows = new Map<number, Bounty>();
  for (let page = 1; ; page += 1) {
    const url = `/api/bounties?page=${page}&page_size=${PAGE_SIZE}${filters}`;
    const { list, total } = await companionRead<PagedList<Bounty>>(url, signal);
    for (const row of recordsOf(list)) if (!rewardRange || rangeOf(row) === rewardRange) rows.set(row.id, row);
    const isLast = !rewardRange || page >= Math.min(MOST_PAGES, pageCount(total, PAGE_SIZE));
    if (isLast || rows.size >= PAGE_SIZE) return { list: [...rows.values()].slice(0, PAGE_SIZE), total };
  }
}

const lookUpPublisher = (id: number) =>
  queryClient.fetchQuery({
    ...companionQuery<Publisher>(['bounty-publisher', id], `/api/friend/search?user_id=${id}`),
    staleTime: 300_000,
  });

export function fetchServiceBounties(filter: BountyFilter) {
  const { game, rewardRange, sort, type, time } = filter;
  return queryOptions({
    queryKey: ['service-bounties', game, 1, PAGE_SIZE, rewardRange, sort, type, time],
    queryFn: async ({ signal }) => {
      const page = await readBounties(filter, signal);
      return getToken() ? { ...page, list: await fillBountyPublishers(page.list, lookUpPublisher) } : page;
    },
    retry: false,
    meta: { silent: true },
    ...polled,
  });
}
