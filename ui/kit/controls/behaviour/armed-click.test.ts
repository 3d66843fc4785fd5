/*
 * Drives the two-press guard with a fake clock, so its 3 s limit needs no real waiting.
 */
import { expect, it } from 'vitest';
import { fakeClock } from '../../fake-clock.ts';
import { createArmedClick } from './armed-click.ts';

it('an armed click fires on the second press of the same item within 3 s', async () => {
  const clock = fakeClock();
  const armed = createArmedClick(clock);
  expect(armed.press('a')).toBe(false);
  await clock.pass(2900);
  expect(armed.press('a')).toBe(true);
  expect(armed.get()).toBeUndefined();

  armed.press('a');
  await clock.pass(2000);
  expect(armed.press('b')).toBe(false);
  // This is 4.9 s after the press of `a`: `b` is still armed because its press cancelled the
  // earlier timer.
  await clock.pass(2900);
  expect(armed.get()).toBe('b');
  expect(armed.press('a')).toBe(false);
  await clock.pass(3100);
  expect(armed.press('a')).toBe(false);
  armed.disarm();
  expect(clock.waiting).toBe(0);
});
