/*
 * Runs `usesOfficialPlayStyle` on a missing guild, an empty one and several marks; in the last row
 * the guild type counts although the id "0" does not.
 */
import { expect, test } from 'vitest';
import { type GuildOrigin, usesOfficialPlayStyle } from './play-style.ts';

test.each<[GuildOrigin | undefined, boolean]>([
  [undefined, false],
  [{}, false],
  [{ is_official: true }, true],
  [{ university_id: 12 }, true],
  [{ university_id: 0 }, false],
  [{ university_id: '0' }, false],
  [{ university_id: ' ' }, false],
  [{ university_id: 'abc' }, true],
  [{ university_id: '0', guild_type: ' University ' }, true],
])('usesOfficialPlayStyle(%j) is %s', (guild, official) => {
  expect(usesOfficialPlayStyle(guild)).toBe(official);
});
