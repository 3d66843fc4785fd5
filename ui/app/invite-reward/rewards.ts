/** Invite rewards, and the user's progress towards the milestones. */

import { recordsOf } from '../../kit/record.ts';
import type { RewardRules } from '../../service/operations/referral.ts';

const RETENTION = [
  { days: 3, points: 150 },
  { days: 7, points: 250 },
  { days: 15, points: 400 },
];
const MILESTONES = [
  { count: 3, points: 500 },
  { count: 5, points: 1000 },
  { count: 10, points: 2500 },
];

const givenOr = <T extends object>(list: T[] | null | undefined, usual: T[]): T[] =>
  recordsOf(list).length > 0 ? recordsOf(list) : usual;

export const pointsText = (points = 0): string => (points > 0 ? `+${points}` : '+0');

export const firstReward = (rules?: RewardRules | null): number => rules?.first_reward ?? 500;

export interface Reward {
  label?: string;
  description: string;
  points: number;
}

/** The rewards for one invitee: the first team-up, then the login-day rewards. */
export function rewardsOf(rules?: RewardRules | null): Reward[] {
  const stays = givenOr(rules?.retention_rewards, RETENTION).map(({ days = 0, points = 0 }) => ({
    description: `累计登录 ${days} 天`,
    points,
  }));
  return [{ label: '首次奖励', description: '完成有效开黑', points: firstReward(rules) }, ...stays].slice(0, 4);
}

export interface Milestone {
  count: number;
  points: number;
  reached: boolean;
  /** Position on the bar, as a fraction of its width. */
  at: number;
}

export interface Progress {
  milestones: Milestone[];
  /** How much of the bar is filled. */
  filled: number;
}

/** Milestones are placed between 103 and 705 on a bar of 732 units. */
export function progressOf(invitees: number, rules?: RewardRules | null): Progress {
  const given = givenOr(rules?.milestone_rewards, MILESTONES).map(({ count = 0, points = 0 }) => ({ count, points }));
  const reached = given.filter(({ count }) => count <= invitees).length;
  const milestones = given.map((milestone, index) => ({
    ...milestone,
    reached: index < reached,
    at: (103 + (index && (index * 602) / (given.length - 1))) / 732,
  }));
  return { milestones, filled: milestones[reached - 1]?.at ?? 0 };
}

/** `2026-05-21 20:14`, in local time; an invalid date is returned unchanged. */
export function inviteTime(text?: string): string {
  if (!text) return '-';
  const time = new Date(text);
  // The Swedish locale gives `YYYY-MM-DD HH:mm`.
  return Number.isNaN(time.getTime()) ? text : time.toLocaleString('sv-SE', { dateStyle: 'short', timeStyle: 'short' });
}
