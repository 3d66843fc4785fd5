import { asNumber, asText, readRecord, textOf } from '../../kit/record.ts';
import type { EnergyDailyTask } from '../../service/points/energy.ts';
import { stationImage } from '../images.ts';

export interface ShownTask {
  id: string;
  name: string;
  reward: number;
  icon: string;
  status: 'claimable' | 'todo' | 'done';
  /** The page on which the task is done. */
  path?: string;
}

const iconOf = (id: string) => stationImage(`icon-task-${id}.svg`);

export function shownTask({ id, name, reward, icon, status, action_payload }: EnergyDailyTask): ShownTask {
  // The payload may be a record or its JSON text. Only a path with a leading slash is kept;
  // without one the task has no page to open.
  const path = asText(readRecord(action_payload)?.path);
  return {
    id: textOf(id),
    name: asText(name) ?? '未命名任务',
    reward: asNumber(reward) ?? 0,
    icon: asText(icon) || iconOf('login'),
    status: status === 'claimable' || status === 'done' ? status : 'todo',
    path: path?.startsWith('/') ? path : undefined,
  };
}

/** Shown until the first response. */
export const DEFAULT_ENERGY_TASKS = Object.entries({
  login: '每日登录',
  'first-game': '完成首局开黑\n（30分钟）',
  'join-room': '加入他人房间并\n开黑20分钟',
  'three-games': '当日完成3场不同的\n有效开黑',
  'create-room': '创建房间并带队\n开黑30分钟',
  weekend: '周末首局额外奖励\n(周六、周日)',
}).map(([id, name]) => shownTask({ id, name, reward: 5, icon: iconOf(id) }));

/** Milliseconds until just after the daily reset; undefined for a past or invalid time. */
export function delayUntilReset(refreshAt: string | undefined, now: number): number | undefined {
  // A missing or unreadable time parses to NaN, and NaN > 0 is false, so it sets no timer. The
  // extra 100 ms puts the timer after the reset: 1000 ms away gives 1100.
  const distance = Date.parse(refreshAt ?? '') - now;
  return distance > 0 ? distance + 100 : undefined;
}
