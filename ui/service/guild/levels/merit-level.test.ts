/*
 * Checks `meritLevelOf` with prefixed numbers, one above the highest level, zero, and a plain
 * name.
 */
import { expect, test } from 'vitest';
import { meritLevelOf } from './merit-level.ts';

test.each([
  ['LV.3', 3, '默契战友'],
  ['lv9', 6, '生死与共'],
  ['功勋 0', 0, '待入战局'],
  ['功勋2 级', 2, '并肩作战'],
  ['新兵', 1, '新兵'],
])('%s is merit level %i, %s', (name, level, text) => {
  expect(meritLevelOf(name)).toEqual({ level, text });
});
