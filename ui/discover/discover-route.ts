/** The tabs of the discover page, and how its address names a tab and asks for a companion or a bounty. */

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

/** Any way to write a positive whole number counts, "5.0" too. */
export function requestedId(query: URLSearchParams, key: RequestKey): number | undefined {
  const id = Number(query.get(key));
  return Number.isSafeInteger(id) && id > 0 ? id : undefined;
}

export function addressWithout(query: URLSearchParams, ...keys: string[]): string {
  const rest = new URLSearchParams([...query].filter(([key]) => !keys.includes(key)));
  return rest.size ? `/discover?${rest}` : '/discover';
}

/** A request that no pane took up ends with the change of tab. */
export function addressOfTab(query: URLSearchParams, tab: DiscoverTab): string {
  const next = new URLSearchParams(query);
  if (tab === DEFAULT_TAB) next.delete('tab');
  else next.set('tab', tab);
  return addressWithout(next, 'coach_id', 'bounty');
}
