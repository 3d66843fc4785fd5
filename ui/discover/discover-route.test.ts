/*
 * Pins down how the discover page's URL is read and written: the tab shown, the ids accepted and
 * the address after a click on a tab.
 */
import { describe, expect, test } from 'vitest';
import { addressOfTab, requestedId, resolveTab } from './discover-route.ts';

describe('the URL of the discover page', () => {
  test.each([
    [null, [], 'team-lobby'],
    ['xyz', [], 'team-lobby'],
    ['university-community', [], 'university-community'],
    ['university-community', ['university-community'], 'team-lobby'],
  ] as const)('tab %s with %j hidden shows %s', (wanted, hidden, shown) => {
    expect(resolveTab(wanted, hidden)).toBe(shown);
  });

  test('accepts only positive integer ids', () => {
    // `URLSearchParams` decodes the text first: `+` becomes a space, and `&` starts a second
    // `coach_id`, of which the first counts.
    const read = (text: string) => requestedId(new URLSearchParams(`coach_id=${text}`), 'coach_id');
    expect(['12', '+5.0+', '0012', '7&coach_id=8'].map(read)).toEqual([12, 5, 12, 7]);
    expect(['0', '-3', 'abc', '1.5', '', '9007199254740992'].filter(read)).toEqual([]);
  });

  // Pending requests are dropped and other parameters kept; the default tab isn't written into the
  // address.
  test.each([
    ['tab=bounty-hall&bounty=3', 'team-lobby', '/discover'],
    ['coach_id=12&settings=x', 'companion-service', '/discover?settings=x&tab=companion-service'],
  ] as const)('from %s, a click on %s leads to %s', (query, tab, address) => {
    expect(addressOfTab(new URLSearchParams(query), tab)).toBe(address);
  });
});
