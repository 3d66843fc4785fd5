import { expect, test } from 'vitest';
import { formatOrderAcceptRemaining, orderAcceptRemaining } from './companion-order.ts';

const now = Date.parse('2026-05-21T20:00:00Z');
const order = (status: number, left?: number) => ({
  id: 1,
  status,
  accept_deadline: left === undefined ? undefined : new Date(now + left).toISOString(),
});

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
