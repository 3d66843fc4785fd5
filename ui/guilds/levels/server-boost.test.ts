/*
 * Checks how boost amounts are filtered and how points turn into a level with its progress.
 */
import { describe, expect, test } from 'vitest';
import { boostPresets, boostProgress, formatBoostNumber } from './server-boost.ts';

describe('server boosts', () => {
  test('keeps only the valid configured amounts', () => {
    // Zero, a fraction, a string and a negative number are all dropped.
    expect(boostPresets([0, 5.5, 200, '7', -3])).toEqual([200]);
    expect(boostPresets(Array.from({ length: 12 }, (_, index) => index + 1))).toHaveLength(10);
    expect(boostPresets([0])).toEqual([50, 100, 300, 500]);
    expect(boostPresets(undefined)).toEqual([50, 100, 300, 500]);
  });

  test('computes the progress from one level to the next', () => {
    // 14,000 is exactly where level 4 starts, so progress is 0 and the remaining 26,000 put level
    // 5 at 40,000.
    expect(boostProgress(14_000)).toMatchObject({ current: { level: 4 }, next: { level: 5 }, percent: 0 });
    expect(formatBoostNumber(boostProgress(14_000).remaining)).toBe('26,000');
    expect(boostProgress(650)).toMatchObject({ percent: 50 });
    expect(boostProgress(1_000_000)).toMatchObject({ current: { level: 6 }, percent: 100 });
  });
});
