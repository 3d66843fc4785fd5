/*
 * Checks the pure functions behind the ledger: the window of a period, the label of an entry, the
 * filter by time and the totals. A fixed `today` is passed in wherever a window is computed, so
 * the results don't depend on the clock. Dates are built and compared as local time.
 */
import { describe, expect, test } from 'vitest';
import type { EnergyLogEntry } from '../../service/points/energy.ts';
import { ledgerDateWindow, ledgerRows, ledgerTotals } from './ledger.ts';
import { timeText } from './local-day.ts';

/**
 * Months count from 0, so this is 3 March, 15:00. The 7 day window starts at day 3 - 6 = -3 of
 * March, which `Date` resolves to 25 February.
 */
const today = new Date(2025, 2, 3, 15);

describe('the energy ledger', () => {
  test.each([
    ['7days', {}, ['2025-02-25 00:00:00', '2025-03-03 23:59:59']],
    ['30days', {}, ['2025-02-02 00:00:00', '2025-03-03 23:59:59']],
    ['today', { from: new Date(2025, 0, 2), to: new Date(2025, 0, 2) }, ['2025-01-02 00:00:00', '2025-01-02 23:59:59']],
    ['all', {}, []],
  ] as const)('the period of %s with the range %j', (preset, range, ends) => {
    // The values come in the order `start`, `end`; a missing window becomes an empty list.
    expect(Object.values(ledgerDateWindow(preset, range, today) ?? {}).map(timeText)).toEqual(ends);
  });

  test.each<[EnergyLogEntry, string]>([
    [{ type: 'admin_adjust', amount: 50, description: '管理员手动调整：活动补偿' }, '系统赠送：活动补偿'],
    [{ type: 'admin_adjust', amount: -50, description: '管理员手动调整 : 收回 ' }, '系统扣除：收回'],
    [{ type: 'admin_adjust' }, '系统调整'],
    [{ type: 'invite' }, '邀请奖励'],
    [{ type: 'invite', description: '邀请了阿飞' }, '邀请了阿飞'],
    [{ type: 'toString' }, '能量变动'],
  ])('%j reads %s', (entry, label) => {
    expect(ledgerRows([entry])[0]?.label).toBe(label);
  });

  test('a period includes both of its ends and drops invalid times', () => {
    // The second entry lies on the last millisecond of the window and the third on the first one
    // after it.
    const entries = ['2025-03-03', '2025-03-03 23:59:59.999', '2025-03-04T00:00:00', '昨天', undefined].map(
      (created_at) => ({ created_at }),
    );
    const inside = ['2025-03-03 00:00:00', '2025-03-03 23:59:59'];
    expect(ledgerRows(entries).map(({ time }) => time)).toEqual([...inside, '2025-03-04 00:00:00', '昨天', '-']);
    expect(ledgerRows(entries, ledgerDateWindow('today', {}, today)).map(({ time }) => time)).toEqual(inside);
  });

  test.each([
    [300, -300],
    [-300, -300],
    [0, 0],
    [undefined, -50],
  ])('a total_spend of %s shows as %i', (total_spend, totalSpend) => {
    // Without a `total_spend` the spending is -20 - 30 = -50; the gain of 70 comes from the rows
    // in each case.
    const rows = ledgerRows([{ amount: -20 }, { amount: 70 }, { amount: -30 }]);
    expect(ledgerTotals(rows, { total_spend })).toEqual({ totalGain: 70, totalSpend, balance: 0 });
  });
});
