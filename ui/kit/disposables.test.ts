/*
 * Checks the release order of `disposables` by having each callback write its name to one shared
 * list, which is compared once at the end.
 */
import { expect, test } from 'vitest';
import { disposables } from './disposables.ts';

test('disposables release everything once, in reverse order, and immediately when already disposed', () => {
  const released: string[] = [];
  const owned = disposables();
  const target = new EventTarget();
  owned.listen(target, 'ring', () => released.push('heard'));
  owned.add(() => released.push('socket'));
  const early = owned.add(() => released.push('timer'));
  owned.add(() => released.push('track'));

  // Releases this one ahead of the rest; `dispose` must then skip it.
  early();
  target.dispatchEvent(new Event('ring'));
  owned.dispose();
  owned.dispose();
  target.dispatchEvent(new Event('ring'));
  owned.add(() => released.push('late'));

  expect(released).toEqual(['timer', 'heard', 'track', 'socket', 'late']);
});
