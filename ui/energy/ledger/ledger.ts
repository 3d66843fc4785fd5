/*
 * Turns raw energy log entries into labelled rows and works out the period and the totals shown
 * with them. A `DateWindow` is used twice: `useLedgerPage` sends its days with the request, then
 * `ledgerRows` filters the answer by its exact milliseconds. Totals are computed from finished
 * rows, whose amounts are already numbers.
 */
import { asNumber, textOf } from '../../kit/record.ts';
import type { EnergyBalance, EnergyLogEntry } from '../../service/points/energy.ts';
import { type DateRange, endOfDay, readLocalTime, startOfDay, timeText } from './local-day.ts';

/**
 * `days` counts today as well; 0 stands for no limit.
 */
export const ENERGY_LEDGER_PRESETS = [
  { value: 'all', label: '全部', days: 0 },
  { value: 'today', label: '今天', days: 1 },
  { value: '7days', label: '近7天', days: 7 },
  { value: '30days', label: '近30天', days: 30 },
] as const;
export type LedgerPreset = (typeof ENERGY_LEDGER_PRESETS)[number]['value'];

export const ENERGY_LEDGER_PAGE_SIZES = [10, 20, 50];

/**
 * A `Map` has no inherited keys, so a type such as `toString` falls through to the general label.
 */
const ENERGY_LOG_TYPE_LABELS = new Map([
  ['login', '每日登录'],
  ['team_play', '有效组队'],
  ['invite', '邀请奖励'],
  ['shop_deduct', '商城兑换'],
  ['room_reward', '房间奖励'],
  ['guild_level_boost', '服务器等级助力'],
  ['server_level_boost', '服务器等级助力'],
]);

export interface DateWindow {
  start: Date;
  end: Date;
}

/** A chosen range takes precedence over the preset. */
export function ledgerDateWindow(
  preset: LedgerPreset,
  { from, to }: DateRange,
  today = new Date(),
): DateWindow | undefined {
  // Both ends are needed; with only one of them the preset still decides.
  if (from && to) return { start: startOfDay(from), end: endOfDay(to) };
  const days = ENERGY_LEDGER_PRESETS.find(({ value }) => value === preset)?.days;
  // For 30 days the start is 29 days before today. 0 days gives no window at all.
  return days ? { start: startOfDay(today, 1 - days), end: endOfDay(today) } : undefined;
}

export interface EnergyLedgerRow {
  id: string;
  label: string;
  amount: number;
  time: string;
  /** 0 for an invalid time. */
  timestamp: number;
}

function labelOf(type: string, amount: number, description: string): string {
  if (type !== 'admin_adjust') return description || ENERGY_LOG_TYPE_LABELS.get(type) || '能量变动';
  // The sign -1, 0 or 1 becomes the index 0, 1 or 2: deducted, adjusted, granted.
  const prefix = ['系统扣除', '系统调整', '系统赠送'][Math.sign(amount) + 1];
  const reason = description.replace(/^管理员手动调整\s*[：:]/, '').trim();
  return [prefix, reason].filter(Boolean).join('：');
}

function rowOf(entry: EnergyLogEntry, place: number): EnergyLedgerRow {
  const created = textOf(entry.created_at);
  const type = entry.type ?? 'log';
  const amount = asNumber(entry.amount) ?? 0;
  const date = readLocalTime(created);
  const readable = !Number.isNaN(date.getTime());
  // The place in the list keeps ids distinct when two entries share time and type.
  return {
    id: `${created || 'unknown'}-${type}-${place}`,
    label: labelOf(type, amount, textOf(entry.description)),
    amount,
    time: readable ? timeText(date) : created || '-',
    timestamp: readable ? date.getTime() : 0,
  };
}

/**
 * Both ends are inclusive. Rows with an unreadable time stay without a period, but their timestamp
 * of 0 drops them from a current one.
 */
export const ledgerRows = (entries: readonly EnergyLogEntry[], period?: DateWindow): EnergyLedgerRow[] =>
  entries
    .map(rowOf)
    .filter(({ timestamp }) => !period || (timestamp >= period.start.getTime() && timestamp <= period.end.getTime()));

export interface EnergyLedgerTotals {
  /** Summed over the given rows only. */
  totalGain: number;
  /** Zero or negative. */
  totalSpend: number;
  balance: number;
}

export function ledgerTotals(rows: readonly EnergyLedgerRow[], account: EnergyBalance = {}): EnergyLedgerTotals {
  // `Math.max` keeps only the gains and `Math.min` only the losses, as the other sign becomes 0.
  const sum = (part: typeof Math.max) => rows.reduce((total, { amount }) => total + part(amount, 0), 0);
  // The account's spending may come with either sign: 300 and -300 both give -300. Subtracting
  // from 0 avoids a -0.
  return {
    totalGain: sum(Math.max),
    totalSpend: 0 - Math.abs(asNumber(account.total_spend) ?? sum(Math.min)),
    balance: account.balance ?? 0,
  };
}

export const formatSignedAmount = (amount: number) => (amount > 0 ? `+${amount}` : `${amount}`);
