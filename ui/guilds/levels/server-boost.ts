/** How members raise their guild's level with energy. */
import { getServerLevelTierByBoostPoints, SERVER_LEVEL_TIERS } from '../../service/guild/levels/server-level.ts';

const DEFAULT_BOOST_PRESETS = [50, 100, 300, 500];

export const DEFAULT_SERVER_LEVEL_RULES = [
  '服务器等级由全体成员贡献的助力能量决定，累计能量达到对应门槛后升级。',
  '只有已关注该服务器的用户可以参与助力，助力会消耗自己的可用能量。',
  '每个自然月 1 日会根据服务器总累计助力能量更新等级，累计能量不会清零。',
  '等级权益按当前总累计能量对应等级生效，并随累计能量增长自动提升。',
  '助力提交后不可撤回，请确认助力数量后再提交。',
];

/** The configured boost amounts, or the defaults. */
export function boostPresets(configured: unknown): number[] {
  const presets = Array.isArray(configured) ? configured.filter((one) => Number.isInteger(one) && one > 0) : [];
  return presets.length > 0 ? [...new Set<number>(presets)].slice(0, 10) : DEFAULT_BOOST_PRESETS;
}

/** The level that the points reach, and the progress towards the next one. */
export function boostProgress(points: number) {
  const current = getServerLevelTierByBoostPoints(points);
  const next = SERVER_LEVEL_TIERS.find(({ required }) => required > current.required);
  if (!next) return { current, percent: 100, remaining: 0 };
  const percent = Math.min(100, ((points - current.required) / (next.required - current.required)) * 100);
  return { current, next, percent, remaining: next.required - points };
}

export const formatBoostNumber = (count = 0): string => Math.max(0, Math.floor(count)).toLocaleString('zh-CN');
