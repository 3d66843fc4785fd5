/*
 * Checks window placement with plain rectangles: restoring saved bounds, dragging an edge that may
 * change the height alone, and centring over a parent. The primary screen starts at the origin; a
 * second one lies to its left, so negative coordinates are covered too.
 */
import { describe, expect, test } from 'vitest';
import { centreOver, fitBounds, resizeVertically } from './geometry.ts';

const primary = { x: 0, y: 0, width: 1920, height: 1040 };
const left = { x: -1280, y: 100, width: 1280, height: 984 };
const main = { width: 1240, height: 925, minWidth: 1240, minHeight: 720, fixedWidth: 1240 };

describe('window geometry', () => {
  // Centring gives (1920 - 1240) / 2 = 340 and (1040 - 925) / 2 = 57.5, rounded to 58. The window
  // reaching over the edge covers 1040 x 540 of the primary screen but 200 x 584 of the left one,
  // so the primary wins and y becomes 1040 - 800 = 240.
  test.each([
    ['nothing saved: centred on the primary screen', {}, [primary], { x: 340, y: 58, width: 1240, height: 925 }],
    [
      'saved on another screen: kept there',
      { x: -1270, y: 150, width: 1240, height: 800 },
      [primary, left],
      { x: -1270, y: 150, width: 1240, height: 800 },
    ],
    [
      'reaching over the edge: moved inside',
      { x: -200, y: 500, width: 1240, height: 800 },
      [primary, left],
      { x: 0, y: 240, width: 1240, height: 800 },
    ],
    [
      'that screen is gone: centred, its size clamped',
      { x: 4000, y: 0, width: 1240, height: 2000 },
      [primary],
      { x: 340, y: 0, width: 1240, height: 1040 },
    ],
    [
      'a broken record: the default size',
      { x: Number.NaN, y: 0, width: -5, height: 0 },
      [primary],
      { x: 340, y: 58, width: 1240, height: 925 },
    ],
    [
      'another width saved: the fixed one',
      { x: 10, y: 10, width: 1600, height: 800 },
      [primary],
      { x: 10, y: 10, width: 1240, height: 800 },
    ],
  ])('the main window, %s', (_case, saved, areas, bounds) => {
    expect(fitBounds(saved, main, areas, primary).bounds).toEqual(bounds);
  });

  test('a screen smaller than the window sets its size and its minimum size', () => {
    const small = { x: 0, y: 0, width: 1024, height: 700 };
    // The minimum shrinks with the screen, as a minimum of 1240 x 720 could not fit in 1024 x 700.
    // No maximum appears in the result because the rules set none.
    expect(fitBounds({}, main, [small], small)).toEqual({ bounds: small, minWidth: 1024, minHeight: 700 });
  });

  // The window's bottom is at 900. A top drag to height 200 is raised to 720, so y is 900 - 720 =
  // 180. The top-left drag would start above the screen, so it stops at y 0 with height 900, and
  // its wider proposal is ignored.
  test.each([
    ['right', { x: 100, y: 100, width: 1500, height: 800 }, { y: 100, height: 800 }],
    ['bottom', { x: 100, y: 100, width: 1240, height: 500 }, { y: 100, height: 720 }],
    ['top', { x: 100, y: 50, width: 1240, height: 850 }, { y: 50, height: 850 }],
    ['top', { x: 100, y: 700, width: 1240, height: 200 }, { y: 180, height: 720 }],
    ['top-left', { x: 0, y: -90, width: 1340, height: 990 }, { y: 0, height: 900 }],
  ])('dragging the %s edge to %o changes the height only', (edge, proposed, expected) => {
    const current = { x: 100, y: 100, width: 1240, height: 800 };
    expect(resizeVertically(current, proposed, edge, main, primary)).toEqual({ ...current, ...expected });
  });

  test('a window over its parent stays on the screen', () => {
    const parent = { x: 1500, y: 40, width: 1240, height: 925 };
    // Centring gives x = 1500 + 100 = 1600, which is pulled back to 1920 - 1040 = 880. Vertically
    // 40 + 123 = 163 already fits.
    expect(centreOver(parent, { width: 1040, height: 680 }, primary)).toEqual({
      x: 880,
      y: 163,
      width: 1040,
      height: 680,
    });
  });
});
