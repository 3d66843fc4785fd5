/*
 * Checks the batching in `Speaking` on a fake clock: users who go quiet together produce one call
 * of `mark`, and a later one gets their own.
 */
import { expect, test, vi } from 'vitest';
import { fakeClock } from '../../kit/fake-clock.ts';
import { Speaking } from './speaking.ts';

test('users who fall silent in the same reading lose their speaking marks in one update', async () => {
  const clock = fakeClock();
  const mark = vi.fn();
  const speaking = new Speaking(clock, mark);
  for (const id of ['1', '2', '3']) speaking.hear(id, 50);
  mark.mockClear();
  for (const id of ['1', '2']) speaking.hear(id, 0);
  await clock.pass(300);
  speaking.hear('3', 0);
  // The clock is now at 850: the first hold ended at 550, the second ends at 300 + 550.
  await clock.pass(550);
  expect(mark.mock.calls).toEqual([
    [['1', '2'], false],
    [['3'], false],
  ]);
});
