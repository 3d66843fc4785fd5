import type { Route } from '../../kit/router.ts';

/**
 * The page of a guild's channel, room or tab: `router.push(buildChannelTabPath(guildId, 'recruit', route.values))`.
 * Who visits another school's guild keeps the marks of a visitor until the way leads to another guild.
 */
export function buildChannelTabPath(guildId: string, target: string, route: Route['values']): string {
  const path = `/channels/${encodeURIComponent(guildId)}/${encodeURIComponent(target)}`;
  if (!guildId || route.guildId !== guildId || route.university_visitor !== '1') return path;
  const query = new URLSearchParams({ university_visitor: '1' });
  if (route.university_name) query.set('university_name', route.university_name);
  return `${path}?${query}`;
}
