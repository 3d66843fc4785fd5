/*
 * Tests the three functions that compute the next pending target of the page cover. They are pure,
 * so each test passes a state and a path and compares the result. The comparison is by identity:
 * the cover must keep the very target object it was given, or become undefined.
 */
import { describe, expect, test } from 'vitest';
import type { ContentTransitionTarget } from '../guilds/rail/guild-rail.tsx';
import { afterArrival, afterFailure, afterStart } from './content-transition.ts';

const discover: ContentTransitionTarget = { kind: 'discover' };
const accelerator: ContentTransitionTarget = { kind: 'accelerator' };
const guild: ContentTransitionTarget = { kind: 'guild', guildId: '7' };

describe('page transition cover', () => {
  // The columns are the pending target, the new target, the current path, whether the discover
  // page is kept, and the expected result.
  test.each([
    ['from a guild to another', undefined, guild, '/channels/1/2', true, guild],
    ['from a guild back to discover', undefined, discover, '/channels/1/2', true, discover],
    ['from discover into a guild', undefined, guild, '/discover', true, undefined],
    ['while another target is pending', guild, accelerator, '/discover', true, accelerator],
    ['to the kept discover page', guild, discover, '/accelerator', true, undefined],
    ['to a discover page never visited', guild, discover, '/accelerator', false, discover],
  ] as const)('a navigation %s', (_, pending, target, path, discoverKept, next) => {
    expect(afterStart(pending, target, { path, discoverKept })).toBe(next);
  });

  test('stays on a guild route without a channel, and is removed on the channel route', () => {
    // The path has two parts, fewer than the three of a channel route, so the guild stays pending.
    // The next path has three.
    expect(afterArrival(guild, '/channels/7?a=1')).toBe(guild);
    expect(afterArrival(guild, '/channels/7/recruit')).toBeUndefined();
    expect(afterArrival(guild, '/channels/8')).toBeUndefined();
    expect(afterArrival(discover, '/discover')).toBeUndefined();
  });

  test('stays when another navigation fails, and is removed when its own does', () => {
    expect(afterFailure(guild, '/channels/7/recruit', {})).toBeUndefined();
    // A cancelled navigation leaves the target pending even though the path matches it.
    expect(afterFailure(guild, '/channels/7', { cancelled: true })).toBe(guild);
    expect(afterFailure(accelerator, '/discover', {})).toBe(accelerator);
    // The trailing slash and the fragment don't stop the path from matching the target.
    expect(afterFailure(accelerator, '/accelerator/#top', {})).toBeUndefined();
  });
});
