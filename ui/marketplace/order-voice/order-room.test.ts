// @vitest-environment happy-dom
import { describe, expect, test } from 'vitest';
import { serviceClock } from './order-room.ts';

/**
 * The clock's starting point; each case moves `now` away from it by its minutes.
 */
const start_time = '2026-05-21T20:00:00Z';

describe('serviceClock', () => {
  test.each([
    [2, 0, ['等待开始服务', '— — : — —', 0]],
    [3, -10, ['剩余服务时间', '02:00:00', 0]],
    [3, 90, ['剩余服务时间', '00:30:00', 75]],
    [3, 130, ['约定时长已到', '00:00:00', 100]],
    [5, 130, ['已完成', '— — : — —', 0]],
  ])('for two hours at status %i after %i minutes', (status, minutes, expected) => {
    // After 90 of 120 minutes, 30 remain and 75% is served. Ten minutes early still shows the full
    // two hours, and 130 minutes stops at zero and 100%.
    const now = Date.parse(start_time) + minutes * 60_000;
    const { label, value, percent } = serviceClock({ id: 1, status, duration: 2, start_time }, now);
    expect([label, value, percent]).toEqual(expected);
  });
});
