/*
 * Checks the overlay's placement arithmetic with plain rectangles and no window. The work area
 * ends at x = 100 + 1820 = 1920, so a 210-wide overlay at the right edge has x 1710.
 */
import { describe, expect, test } from 'vitest';
import { computeVoiceOverlayBounds, snapToRight, withOwnWidth } from './overlay-bounds.ts';

const area = { x: 100, y: 0, width: 1820, height: 1040 };
const at = (x: number, y: number, width = 210, height = 300) => ({ x, y, width, height });

describe('overlay bounds', () => {
  // With nothing saved, y is (1040 - 300) / 2 = 370. On the low screen that formula gives 10,
  // which the top margin raises to 18. On the lost screen the height stops at 600 and y at 1040 -
  // 600 = 440.
  test.each([
    ['nothing saved', area, {}, false, at(1710, 370)],
    ['on a low screen', { ...area, height: 320 }, {}, false, at(1710, 18)],
    ['as it was left', area, { x: 500, y: 40, width: 400, height: 120 }, false, at(500, 40, 210, 120)],
    ['on a screen that is gone', area, { x: -900, y: 2000, height: 9000 }, false, at(100, 440, 210, 600)],
    ['of an older layout', area, { x: 500, y: 40 }, true, at(1710, 40)],
    ['broken', area, { x: 'left', y: null }, false, at(1710, 370)],
  ])('a new overlay: %s', (_name, workArea, saved, isOlder, expected) => {
    expect(computeVoiceOverlayBounds(workArea, saved, isOlder)).toEqual(expected);
  });

  test('snaps to the right edge when near it', () => {
    // The right edges are at 1900, 1944 and 1890, so 20, 24 and 30 from 1920; a distance of
    // exactly 24 still snaps.
    for (const [x, expected] of [
      [1690, 1710],
      [1734, 1710],
      [1680, 1680],
    ] as const) {
      expect(snapToRight(at(x, 7), area)).toEqual(at(expected, 7));
    }
    expect(withOwnWidth(at(1600, 7, 315), area)).toEqual(at(1710, 7));
    expect(withOwnWidth(at(60, 7, 315), area)).toEqual(at(100, 7));
  });
});
