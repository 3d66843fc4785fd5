/*
 * Checks the reward list, the milestone progress and the invite times, with the usual values and
 * with rules from the service.
 */
import { describe, expect, test } from 'vitest';
import { inviteTime, pointsText, progressOf, rewardsOf } from './rewards.ts';

/**
 * Flattens a reward to one string, such as `累计登录 3 天 +150`.
 */
const earned = (rules?: Parameters<typeof rewardsOf>[0]) =>
  rewardsOf(rules).map(({ description, points }) => `${description} ${pointsText(points)}`);

describe('invite rewards', () => {
  test('there are four rewards, with or without rules from the service', () => {
    const usual = ['完成有效开黑 +500', '累计登录 3 天 +150', '累计登录 7 天 +250', '累计登录 15 天 +400'];
    expect(earned()).toEqual(usual);
    // Missing days or points become 0. With the first reward these make five, so the entry for 4
    // days is cut off.
    const retention_rewards = [{ days: 1, points: 10 }, { days: 2 }, { points: 30 }, { days: 4, points: 40 }];
    expect(earned({ first_reward: 0, retention_rewards })).toEqual([
      '完成有效开黑 +0',
      '累计登录 1 天 +10',
      '累计登录 2 天 +0',
      '累计登录 0 天 +30',
    ]);
  });

  test.each([
    [2, [], 0],
    [5, [3, 5], 404 / 732],
    [10, [3, 5, 10], 705 / 732],
  ])('%i invited people reach %j', (invitees, reached, filled) => {
    const progress = progressOf(invitees);
    expect(progress.milestones.filter((one) => one.reached).map((one) => one.count)).toEqual(reached);
    expect(progress.filled).toBeCloseTo(filled);
  });

  test('a single milestone takes the first position', () => {
    // The only milestone has index 0, which skips the division by `length - 1`, here zero.
    expect(progressOf(1, { milestone_rewards: [{ count: 1, points: 5 }] }).filled).toBeCloseTo(103 / 732);
  });

  test('invite times are shown in local time', () => {
    // Month 4 is May. Built from local parts, the expected text holds in any time zone.
    const written = new Date(2026, 4, 1, 9, 5).toISOString();
    expect([written, undefined, '刚刚'].map(inviteTime)).toEqual(['2026-05-01 09:05', '-', '刚刚']);
  });
});
