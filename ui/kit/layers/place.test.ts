/*
 * Checks the arithmetic of `place` with plain numbers, so no DOM is needed. Each table feeds one
 * kind of call: a bare point with default placement, an anchor with a size and a side, and a point
 * with `slide`. The expected coordinates are the panel's top left corner, and they depend on the
 * three sizes below.
 */
import { describe, expect, test } from 'vitest';
import { place } from './place.ts';

/**
 * With the margins taken off, panels may cover 8 to 1232 across and 48 to 712 down.
 */
const view = { width: 1240, height: 720 };
const menu = { width: 200, height: 300 };
const card = { width: 320, height: 500 };

describe('place', () => {
  // At the bottom right, `x` first becomes 1239 - 200 = 1039 and `y` flips to 719 - 300 = 419;
  // clamping then gives 1032 and 412.
  test.each([
    ['top left', { x: 0, y: 0 }, { x: 8, y: 48 }],
    ['top right', { x: 1239, y: 0 }, { x: 1032, y: 48 }],
    ['bottom left', { x: 0, y: 719 }, { x: 8, y: 412 }],
    ['bottom right', { x: 1239, y: 719 }, { x: 1032, y: 412 }],
    ['middle', { x: 600, y: 200 }, { x: 600, y: 200 }],
  ])('a menu opened at the %s stays inside the window', (_corner, point, at) => {
    expect(place(point, menu, view)).toEqual(at);
  });

  // The side decides which axis flips; the other axis only shifts. Above the button: 76 px are
  // free below and 548 above, so `y` is 600 - 4 - 300 = 296. Near the bottom, the card lines up
  // with the avatar's lower edge instead: 656 - 500 = 156.
  test.each([
    [
      'below its button',
      { x: 100, y: 100, width: 60, height: 32 },
      { side: 'bottom', gap: 4 },
      menu,
      { x: 100, y: 136 },
    ],
    [
      'above its button when there is no room below',
      { x: 100, y: 600, width: 60, height: 32 },
      { side: 'bottom', gap: 4 },
      menu,
      { x: 100, y: 296 },
    ],
    [
      'beside an avatar',
      { x: 500, y: 100, width: 40, height: 40 },
      { side: 'right', gap: 8 },
      card,
      { x: 548, y: 100 },
    ],
    [
      'left of an avatar at the edge',
      { x: 1180, y: 100, width: 40, height: 40 },
      { side: 'right', gap: 8 },
      card,
      { x: 852, y: 100 },
    ],
    [
      'upwards beside an avatar near the bottom',
      { x: 500, y: 600, width: 40, height: 56 },
      { side: 'right', gap: 8 },
      card,
      { x: 548, y: 156 },
    ],
    [
      'centred',
      { x: 600, y: 100, width: 40, height: 40 },
      { side: 'bottom', align: 'center' },
      menu,
      { x: 520, y: 140 },
    ],
  ] as const)('puts the panel %s', (_where, anchor, placement, panel, at) => {
    expect(place(anchor, panel, view, placement)).toEqual(at);
  });

  // The third column is the reserved height. 380 gives 712 - 380 = 332, while 104 would give 608,
  // where the 300 px menu doesn't fit, so clamping lifts it to 412.
  test.each([
    ['stays at the pointer', { x: 600, y: 200 }, 380, { x: 600, y: 200 }],
    ['makes room for the reserved height', { x: 600, y: 700 }, 380, { x: 600, y: 332 }],
    ['makes room for its own height when that is greater', { x: 600, y: 700 }, 104, { x: 600, y: 412 }],
    ['opens to the left at the right edge', { x: 1230, y: 200 }, 380, { x: 1030, y: 200 }],
    ['stays below the title bar', { x: 3, y: 20 }, 380, { x: 8, y: 48 }],
  ])('a sliding menu %s', (_case, point, slide, at) => {
    expect(place(point, menu, view, { slide })).toEqual(at);
  });
});
