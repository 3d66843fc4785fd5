// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { testRoot } from '../../test-dom.ts';
import { useSettled } from './settled.ts';

/**
 * Renders the hook's result as text, so that the test can read it from the page.
 */
const Probe = ({ busy, meaning }: { busy: boolean; meaning: string }) => String(useSettled(busy, meaning));

test('a button settles a second after its work, and after its meaning changed', () => {
  vi.useFakeTimers();
  const page = document.createElement('div');
  const root = testRoot(page);
  // The render has its own `act`, so its effects have run before the clock moves.
  const shown = (busy: boolean, meaning: string, ms = 0) => {
    act(() => root.render(<Probe busy={busy} meaning={meaning} />));
    act(() => void vi.advanceTimersByTime(ms));
    return page.textContent;
  };
  expect(shown(false, 'start')).toBe('true');
  expect(shown(true, 'start', 2000)).toBe('false');
  expect(shown(false, 'start', 900)).toBe('false');
  // The new meaning restarts the second: only 900 ms of it have passed here, although the work
  // ended 1800 ms ago.
  expect(shown(false, 'end', 900)).toBe('false');
  expect(shown(false, 'end', 100)).toBe('true');
  vi.useRealTimers();
});
