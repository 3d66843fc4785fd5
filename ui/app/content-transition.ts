/**
 * The cover over a half-switched page: while the rail navigates out of a guild, `pending` is the target and the page
 * area is covered. Each function returns the next value of `pending`.
 */
import type { ContentTransitionTarget } from '../guilds/rail/guild-rail.tsx';
import { pathParts } from '../kit/router.ts';

type Pending = ContentTransitionTarget | undefined;

function leadsTo(target: ContentTransitionTarget, path: string): boolean {
  const [first, guildId, ...rest] = pathParts(path);
  if (target.kind === 'guild') return first === 'channels' && guildId === target.guildId;
  return first === target.kind && guildId === undefined && rest.length === 0;
}

export function afterStart(
  pending: Pending,
  target: ContentTransitionTarget,
  { path, discoverKept }: { path: string; discoverKept: boolean },
): Pending {
  const inGuild = path.startsWith('/channels/');
  if (target.kind === 'discover' && discoverKept && !inGuild) return undefined;
  return pending || inGuild ? target : undefined;
}

/** A guild route without a channel only redirects to a channel, so the transition stays pending. */
export function afterArrival(pending: Pending, path: string): Pending {
  const onTheWay = pending?.kind === 'guild' && leadsTo(pending, path) && pathParts(path).length < 3;
  return onTheWay ? pending : undefined;
}

export function afterFailure(pending: Pending, path: string, error: { cancelled?: true }): Pending {
  return pending && !error.cancelled && leadsTo(pending, path) ? undefined : pending;
}
