// @vitest-environment happy-dom
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { rememberRecentGuild } from './recent-guilds.ts';

const KEY = 'zovo:recent-guild-id';
/**
 * Reads the storage directly, as the module exports only the writing side.
 */
const remembered = () => JSON.parse(localStorage.getItem(KEY) ?? '[]');
beforeEach(() => localStorage.clear());

describe('recent guilds', () => {
  // In the third row 7 and " 7 " merge into one "7", while the empty text and the object are
  // dropped.
  test.each([
    [null, ['a', 'b', 'a', ' ', undefined], ['a', 'b']],
    ['guild-7', ['b'], ['b', 'guild-7']],
    ['[7, " 7 ", "", {}]', ['b'], ['b', '7']],
    ['[]', ['b'], ['b', '[]']],
  ])('with %s stored, opening %j leaves %j', (stored, opened, expected) => {
    if (stored) localStorage.setItem(KEY, stored);
    const told = vi.fn();
    addEventListener('zovo:recent-guild-change', told);
    opened.forEach(rememberRecentGuild);
    removeEventListener('zovo:recent-guild-change', told);
    expect(remembered()).toEqual(expected);
    // One event for each id that isn't blank, repeated ones included: the first row opens five and
    // expects three.
    expect(told).toHaveBeenCalledTimes(opened.filter((id) => id?.trim()).length);
  });

  test('keeps the last 50', () => {
    // Opens 0 to 50, so 0 drops out and 1 is the oldest left.
    for (let id = 0; id < 51; id++) rememberRecentGuild(id);
    expect(remembered()).toHaveLength(50);
    expect(remembered().at(-1)).toBe('1');
  });
});
