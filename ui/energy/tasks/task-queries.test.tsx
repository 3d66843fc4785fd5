// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { findButton, testRoot } from '../../kit/test-dom.ts';
import { queryClient } from '../../service/query-client.ts';
import { useTaskClaim } from './task-queries.ts';

// Replaces the toast store with a mock, so the hook can import it without showing anything.
vi.mock('../../service/window/toast-store.ts');

function Station() {
  const { claim } = useTaskClaim();
  return ['a', 'b'].map((id) => (
    <button key={id} type="button" onClick={() => claim({ id, reward: 5, startX: 0, startY: 0 })}>
      {id}
    </button>
  ));
}

test('a task is claimed once, also when the station was closed and opened meanwhile', async () => {
  const claimed: string[] = [];
  // The stub answers with a promise that never settles, so a claim stays pending for the whole
  // test and only the running check can hold back a second request.
  vi.stubGlobal('fetch', ({ url }: Request) => {
    claimed.push(new URL(url).pathname);
    return new Promise(() => {});
  });
  const root = testRoot();
  // A new key unmounts the old Station and mounts a fresh one. The hook's own state is lost, while
  // the shared queryClient still knows the running claims.
  const open = (visit: number) =>
    act(() =>
      root.render(
        <QueryClientProvider client={queryClient}>
          <Station key={visit} />
        </QueryClientProvider>,
      ),
    );
  open(1);
  await act(async () => findButton('a')?.click());
  await act(async () => findButton('a')?.click());
  open(2);
  await act(async () => findButton('a')?.click());
  await act(async () => findButton('b')?.click());
  // Four clicks give two requests: the repeated click on 'a' and the one after reopening are
  // dropped, while 'b' goes out although 'a' is still pending.
  expect(claimed).toEqual(['a', 'b'].map((id) => `/api/points/daily-tasks/${id}/claim`));
});
