/*
 * Checks the pop-up's place for each side the taskbar can be on, and for a hidden taskbar, a
 * second display and a missing icon.
 */
import { expect, test } from 'vitest';
import { positionTrayPopup } from './popup-place.ts';

const icon = (x: number, y: number, width = 24, height = 40) => ({ x, y, width, height });

// In the first row the icon's centre is at 1700 + 12 = 1712, so x is 1712 - 140 = 1572. The pop-up
// ends 5 above the taskbar, so y is 1040 - 200 - 5 = 835.
test.each([
  ['taskbar at the bottom', [0, 0, 1920, 1040], icon(1700, 1040), [1572, 835]],
  ['beside the right edge', [0, 0, 1920, 1040], icon(1890, 1040), [1635, 835]],
  ['taskbar at the top', [0, 40, 1920, 1040], icon(1700, 0), [1572, 45]],
  ['taskbar at the left', [60, 0, 1860, 1080], icon(0, 900, 60, 24), [65, 812]],
  ['taskbar at the right', [0, 0, 1860, 1080], icon(1860, 1040, 60, 24), [1575, 875]],
  ['taskbar hidden: above the icon', [0, 0, 1920, 1080], icon(1700, 1040), [1572, 835]],
  ['taskbar hidden at the top: below the icon', [0, 0, 1920, 1080], icon(1700, 0), [1572, 45]],
  ['second display to the left, at 150 %', [-1280, 0, 1280, 680], icon(-100.5, 680, 21.3, 40), [-285, 475]],
  ['no icon', [0, 0, 1920, 1040], undefined, [1635, 835]],
] as const)('tray pop-up position: %s', (_name, [x, y, width, height], where, [left, top]) => {
  expect(positionTrayPopup(200, { x, y, width, height }, where)).toEqual({ x: left, y: top, width: 280, height: 200 });
});
