// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { createStore, useStore } from './store.ts';
import { testRoot } from './test-dom.ts';

const room = createStore({ name: '五排上分', speaking: ['阿飞'], volume: 0 });
/**
 * Defined outside the component to keep one identity, whereas `Speakers` passes a new selector on
 * each render.
 */
const nameOf = (state: { name: string }) => state.name;
let drawn = 0;

function Name() {
  drawn += 1;
  return <b>{useStore(room, nameOf)}</b>;
}

function Speakers() {
  return <i>{useStore(room, (state) => state.speaking.map((name) => `${name}。`)).join('')}</i>;
}

test('useStore re-renders only when the selected value changes', async () => {
  const page = document.createElement('div');
  const root = testRoot(page);
  await act(() =>
    root.render(
      <>
        <Name />
        <Speakers />
      </>,
    ),
  );
  const before = drawn;
  // Gives `Speakers` a new list while the name stays equal, so `Name` must not draw again. The
  // `map` in that selector builds a new array per call, so this also relies on `useStore` caching
  // the selection per state.
  await act(() => room.set((now) => ({ ...now, volume: 50, speaking: ['阿飞', '小满'] })));
  expect(page.textContent).toBe('五排上分阿飞。小满。');
  expect(drawn).toBe(before);
  await act(() => room.set((now) => ({ ...now, name: '挂机听歌' })));
  expect(page.textContent).toBe('挂机听歌阿飞。小满。');
});
