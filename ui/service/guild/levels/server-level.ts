/** The levels to which members raise their guild with energy. */
export interface ServerLevelTier {
  level: number;
  /** Total boost points required. */
  required: number;
  memberLimit: number;
  benefits: readonly string[];
}

const AVATAR = '服务器动态头像';
const BANNER = '服务器动态横幅';
const TEMPORARY = '临时频道功能';
const ENTRANCE = '定制进场音效';

const tiers: [required: number, memberLimit: number, ...benefits: string[]][] = [
  [0, 30_000, '3w 订阅人数上限', '50个语音频道', '100个身份组上限'],
  [300, 50_000, '5w 订阅人数上限', '100个语音频道', '100个身份组上限'],
  [1000, 100_000, '10w 订阅人数上限', '200个语音频道', '100个身份组上限'],
  [4000, 300_000, AVATAR, '30w 订阅人数上限', '300个语音频道', TEMPORARY, '100个身份组上限'],
  [14_000, 500_000, AVATAR, BANNER, '50w 订阅人数上限', '400个语音频道', TEMPORARY, '120个身份组上限', ENTRANCE],
  [
    40_000,
    700_000,
    AVATAR,
    BANNER,
    '70w 订阅人数上限',
    '500个语音频道',
    TEMPORARY,
    '150个身份组上限',
    '服务器专属铭牌(普通)',
    ENTRANCE,
  ],
  [
    100_000,
    1_500_000,
    AVATAR,
    BANNER,
    '150w 订阅人数上限',
    '1000个语音频道',
    TEMPORARY,
    '200个身份组上限',
    '服务器专属铭牌(定制)',
    ENTRANCE,
    '新功能内测特权',
  ],
];

/** From level 0 upwards. */
export const SERVER_LEVEL_TIERS: readonly ServerLevelTier[] = tiers.map(
  ([required, memberLimit, ...benefits], level) => ({
    level,
    required,
    memberLimit,
    benefits: [`LV${level} 服务器等级标签`, ...benefits],
  }),
);

const first = SERVER_LEVEL_TIERS[0] as ServerLevelTier;

/** The tier for a level from the service: an invalid level gives tier 0, and one that is too high the top tier. */
export function getServerLevelTier(level: unknown): ServerLevelTier {
  const whole = Number.isFinite(level) ? Math.floor(level as number) : 0;
  return SERVER_LEVEL_TIERS[Math.min(whole, SERVER_LEVEL_TIERS.length - 1)] ?? first;
}

export function getServerLevelTierByBoostPoints(points: unknown): ServerLevelTier {
  const reached = Number.isFinite(points) ? (points as number) : 0;
  return SERVER_LEVEL_TIERS.findLast(({ required }) => required <= reached) ?? first;
}
