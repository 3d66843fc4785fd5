/** The tabs of the discover page, and the URL parameters that select a tab, a companion or a bounty. */

export const DISCOVER_TABS = [
  { id: 'team-lobby', label: '组队大厅' },
  { id: 'university-community', label: '高校社区' },
  { id: 'featured-channel', label: '热门社区' },
  { id: 'bounty-hall', label: '任务悬赏', badge: 'HOT' },
  { id: 'companion-service', label: '陪玩服务' },
] as const;

export type DiscoverTab = (typeof DISCOVER_TABS)[number]['id'];
export type RequestKey = 'coach_id' | 'bounty';

export const DEFAULT_TAB = 'team-lobby';

export function resolveTab(wanted: string | null, hidden: readonly DiscoverTab[]): DiscoverTab {
  return DISCOVER_TABS.find(({ id }) => id === wanted && !hidden.includes(id))?.id ?? DEFAULT_TAB;
}

/** Accepts any notation of a positive integer, including "5.0". */
export function requestedId(query: URLSearchParams, key: RequestKey): number | undefined {
  const id = Number(query.get(key));
  return Number.isSafeInteger(id) && id > 0 ? id : undefined;
}

export function addressWithout(query: URLSearchParams, ...keys: string[]): string {
  const rest = new URLSearchParams([...query].filter(([key]) => !keys.includes(key)));
  return rest.size ? `/discover?${rest}` : '/discover';
}

/** Changing the tab drops any companion or bounty id that no pane has handled. */
export function addressOfTab(query: URLSearchParams, tab: DiscoverTab): string {
  const next = new URLSearchParams(query);
  if (tab === DEFAULT_TAB) next.delete('tab');
  else next.set('tab', tab);
  return addressWithout(next, 'coach_id', 'bounty');
}
