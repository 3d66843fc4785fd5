/*
 * Works out which level an amount of earned energy has reached and how far the next one is.
 * Amounts are first reduced to whole, non-negative numbers, and unusable levels are dropped, so
 * missing or malformed data still gives a result.
 */
import type { BattleLevel } from './energy.ts';

interface EnergyBattleProgress {
  levelName: string;
  /** Absent at the top level. */
  nextLevelName?: string;
  current: number;
  target: number;
  remaining: number;
  /** Counted from zero energy, not from the level reached. */
  progressPercent: number;
  isMaxLevel: boolean;
}

/**
 * Null, NaN and infinite values become 0; 99.7 becomes 99, so a level at 100 isn't reached early.
 */
const wholePoints = (value?: number | null) => (Number.isFinite(value) ? Math.max(0, Math.trunc(Number(value))) : 0);

/** Plain digits: no sign, no fraction, no grouping. */
export const formatEnergyNumber = (value?: number | null): string => BigInt(wholePoints(value)).toString();

const isValid = (entry?: BattleLevel) =>
  Number.isFinite(entry?.level) &&
  typeof entry?.name === 'string' &&
  entry.name !== '' &&
  Number.isFinite(entry.min_earned) &&
  entry.min_earned >= 0;

export function getEnergyBattleProgress(
  totalEarned?: number | null,
  levels?: readonly BattleLevel[] | null,
): EnergyBattleProgress {
  const current = wholePoints(totalEarned);
  // `filter` returns a new array, so sorting leaves the caller's list untouched.
  const sorted = (Array.isArray(levels) ? levels : []).filter(isValid).sort((a, b) => a.min_earned - b.min_earned);
  // Among levels with the same threshold, the last one given wins, as the sort is stable.
  const levelName = sorted.findLast((level) => level.min_earned <= current)?.name ?? 'LV0';
  const next = sorted.find((level) => level.min_earned > current);
  // Also the result when no valid level exists.
  if (!next) return { levelName, current, target: current, remaining: 0, progressPercent: 100, isMaxLevel: true };
  return {
    levelName,
    nextLevelName: next.name,
    current,
    target: next.min_earned,
    remaining: next.min_earned - current,
    progressPercent: Math.round((current * 100) / next.min_earned),
    isMaxLevel: false,
  };
}
