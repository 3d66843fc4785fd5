/*
 * Pins the change of unit at 10 000 and the rounding: 19_999 gives 1.9999, shown as "2.0w".
 */
import { expect, test } from 'vitest';
import { formatCompactCount } from './compact-count.ts';

test.each([
  [0, '0'],
  [9999, '9999'],
  [10_000, '1w'],
  [12_345, '1.2w'],
  [19_999, '2.0w'],
  [150_000, '15w'],
])('formatCompactCount(%i) is %s', (count, text) => {
  expect(formatCompactCount(count)).toBe(text);
});
