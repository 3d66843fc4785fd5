import type { Route } from '../../kit/router.ts';

/**
 * The route of a guild's channel, room or tab: `router.push(buildChannelTabPath(guildId, 'recruit', route.values))`.
 * The visitor parameters for another school's guild are kept while navigating within that guild.
 */
export function buildChannelTabPath(guildId: string, target: string, route: Route['values']): string {
  const path = `/channels/${encodeURIComponent(guildId)}/${encodeURIComponent(target)}`;
  if (!guildId || route.guildId !== guildId || route.university_visitor !== '1') return path;
  const query = new URLSearchParams({ university_visitor: '1' });
  if (route.university_name) query.set('university_name', route.university_name);
  return `${path}?${query}`;
}
