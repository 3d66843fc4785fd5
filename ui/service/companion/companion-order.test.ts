import { describe, expect, test, vi } from 'vitest';
import { toast } from '../window/toast-store.ts';
import {
  formatOrderAcceptRemaining,
  orderAcceptRemaining,
  orderTimelineStep,
  validateOrderEvidenceFile,
  warnOfServiceEnd,
} from './companion-order.ts';

vi.mock('../window/toast-store.ts', () => ({ toast: vi.fn() }));

const now = Date.parse('2026-05-21T20:00:00Z');
const order = (status: number, left?: number) => ({
  id: 1,
  status,
  accept_deadline: left === undefined ? undefined : new Date(now + left).toISOString(),
});

describe('companion orders', () => {
  test.each([
    [order(1, 600_000), '03:00'],
    [order(1, 61_200), '01:02'],
    [order(1, -5000), '00:00'],
    [order(1), undefined],
    [order(2, 60_000), undefined],
  ])('%o can be accepted for %s', (given, expected) => {
    const left = orderAcceptRemaining(given, now);
    expect(left === undefined ? undefined : formatOrderAcceptRemaining(left)).toBe(expected);
  });

  test.each([
    [{ status: 3 }, 3],
    [{ status: 5 }, 5],
    [{ status: 5, review_score: 4 }, 6],
    [{ status: 7 }, 0],
    [{ status: 7, start_time: 'then' }, 3],
    [{ status: 6, start_time: 'then', end_time: 'later' }, 4],
    [{ status: 8 }, 0],
  ])('the timeline of %o has reached step %i', (given, step) => {
    expect(orderTimelineStep({ id: 1, ...given })).toBe(step);
  });

  test('the end of a service is announced once, in its last five minutes', () => {
    const running = {
      id: 1,
      status: 3,
      duration: 1,
      game: '永劫无间',
      service_type: '教学',
      start_time: new Date(now).toISOString(),
    };
    for (const minutes of [54, 61, 56.5, 57]) warnOfServiceEnd(running, now + minutes * 60_000);
    expect(vi.mocked(toast).mock.calls).toEqual([
      ['info', '永劫无间 · 教学 服务将在 4 分钟内结束，请安排好本局进度。', 8000],
    ]);
  });

  test.each([
    ['image/gif', 1, '请选择 JPG、PNG 或 WebP 图片'],
    ['image/PNG', 0, '凭证图片不能超过 10MB'],
    ['image/webp', 10 * 2 ** 20 + 1, '凭证图片不能超过 10MB'],
  ])('evidence of type %s and %i bytes is refused', (type, size, message) => {
    expect(() => validateOrderEvidenceFile({ type, size })).toThrow(message);
  });
});
