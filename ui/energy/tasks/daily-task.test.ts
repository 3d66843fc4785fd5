/*
 * Checks the fallbacks for raw tasks and the timer for the daily reset.
 */
import { describe, expect, test } from 'vitest';
import { delayUntilReset, shownTask } from './daily-task.ts';

describe('daily tasks', () => {
  test.each([
    [{ path: '/discover' }, '/discover'],
    ['{"path":"/discover"}', '/discover'],
    [{ path: 'discover' }, undefined],
    [{ path: ['/discover'] }, undefined],
    ['/discover', undefined],
  ])('the payload %j leads to %s', (action_payload, path) => {
    expect(shownTask({ action_payload, status: 'unheard-of' })).toMatchObject({ path, status: 'todo' });
  });

  test('only a reset in the future sets a timer', () => {
    const times = ['2026-01-01T00:00:01Z', '2026-01-01T00:00:00Z', 'soon', undefined];
    // One second ahead gives 1000 + 100; a reset exactly now counts as past.
    expect(times.map((time) => delayUntilReset(time, Date.UTC(2026, 0, 1)))).toEqual([
      1100,
      undefined,
      undefined,
      undefined,
    ]);
  });
});
