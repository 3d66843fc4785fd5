// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { testRoot } from '../test-dom.ts';
import { useLeaving } from './leaving.ts';

const List = ({ ids }: { ids: string }) =>
  useLeaving(
    Array.from(ids, (id) => ({ id })),
    100,
  )
    .map(({ item, leaving }) => (leaving ? `(${item.id})` : item.id))
    .join('');

// The fake clock moves only when told to, so items keep leaving across renders until line-up with
// the delay of 100 ms.
test('useLeaving keeps a removed item in its position while the others follow the list', async () => {
  vi.useFakeTimers();
  const place = document.createElement('div');
  const root = testRoot(place);
  const show = async (ids: string) => {
    await act(() => root.render(<List ids={ids} />));
    return place.textContent;
  };
  expect(await show('abcd')).toBe('abcd');
  expect(await show('dbxc')).toBe('(a)dbxc');
  // `b` returns after `d` and `c` after `x`, their neighbours in the last drawn list `adbxc`, not
  // in `abcd`.
  expect(await show('dx')).toBe('(a)d(b)x(c)');
  // The second removal restarted the timer for `a`, so one step drops all three together.
  await act(() => vi.advanceTimersByTime(100));
  expect(place.textContent).toBe('dx');
});
