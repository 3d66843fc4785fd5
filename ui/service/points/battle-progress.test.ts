/*
 * Checks the progress computed from earned energy and a list of levels, including unsorted,
 * invalid and absent input, and the plain formatting of amounts.
 */
import { describe, expect, test } from 'vitest';
import { formatEnergyNumber, getEnergyBattleProgress } from './battle-progress.ts';

const level = (name: string, min_earned: number) => ({ level: 1, name, min_earned });
const ABC = [level('C', 300), level('A', 0), level('B', 100)];

describe('battle progress', () => {
  // In the row for 199, 199 of 200 is 99.5 %, which rounds to 100 although a level remains, so
  // only `isMaxLevel` tells the top. In the row for -5, both levels are invalid and dropped.
  test.each([
    [99.7, ABC, ['A', 'B', 100, 1, 99, false]],
    [200, ABC, ['B', 'C', 300, 100, 67, false]],
    [300, ABC, ['C', undefined, 300, 0, 100, true]],
    [10, [level('A', 50)], ['LV0', 'A', 50, 40, 20, false]],
    [199, [level('A', 0), level('B', 0), level('C', 200)], ['B', 'C', 200, 1, 100, false]],
    [-5, [level('', 0), level('A', -1)], ['LV0', undefined, 0, 0, 100, true]],
    [undefined, undefined, ['LV0', undefined, 0, 0, 100, true]],
  ])('computes the progress at %s earned energy', (earned, levels, expected) => {
    const { levelName, nextLevelName, target, remaining, progressPercent, isMaxLevel } = getEnergyBattleProgress(
      earned,
      levels,
    );
    expect([levelName, nextLevelName, target, remaining, progressPercent, isMaxLevel]).toEqual(expected);
  });

  test('energy is written in plain digits', () => {
    expect([12000.9, -0.4, Infinity, null].map(formatEnergyNumber)).toEqual(['12000', '0', '0', '0']);
  });
});
