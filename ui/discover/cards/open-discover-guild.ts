/*
 * Gives cards one click handler that records the guild as recent and then navigates to its path.
 */
import { useCallback } from 'react';
import { type Router, useRouter } from '../../kit/router.ts';
import { guildPath } from '../../service/guild/channel-path.ts';
import type { ListedGuild } from '../../service/guild/guild.ts';
import { rememberRecentGuild } from '../../service/guild/recent-guilds.ts';

function openDiscoverGuild(router: Router, { id }: ListedGuild): void {
  rememberRecentGuild(id);
  void router.push(guildPath(id));
}

/** Returns a stable callback, so that cards don't re-render. */
export function useOpenDiscoverGuild(): (guild: ListedGuild) => void {
  const router = useRouter();
  // The callback keeps its identity as long as `useRouter` returns the same router.
  return useCallback((guild) => openDiscoverGuild(router, guild), [router]);
}
