/*
 * Checks on which side of the threshold of `isPale` three colours fall, as `channelsOf` reads
 * them.
 */
import { expect, test } from 'vitest';
import { channelsOf, isPale } from './cover-colors.ts';

test.each([
  ['', false],
  ['rgb(100, 138, 112)', false],
  ['rgb(230, 236, 242)', true],
])('the cover colour "%s" needs dark text: %s', (color, pale) => {
  expect(isPale(channelsOf(color))).toBe(pale);
});
