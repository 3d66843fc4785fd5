import type { Route } from '../../kit/router.ts';

export const guildPath = (guildId: string | number): string => `/channels/${encodeURIComponent(guildId)}`;

export const channelPath = (guildId: string, target: string): string =>
  `${guildPath(guildId)}/${encodeURIComponent(target)}`;

/**
 * The route of a guild's channel, room or tab: `router.push(buildChannelTabPath(guildId, 'recruit', route.values))`.
 * The visitor parameters for another school's guild are kept while navigating within that guild.
 */
export function buildChannelTabPath(guildId: string, target: string, route: Route['values']): string {
  const path = channelPath(guildId, target);
  if (!guildId || route.guildId !== guildId || route.university_visitor !== '1') return path;
  const query = new URLSearchParams({ university_visitor: '1' });
  if (route.university_name) query.set('university_name', route.university_name);
  return `${path}?${query}`;
}
