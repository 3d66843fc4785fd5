// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import type { Root } from 'react-dom/client';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { testRoot } from '../../kit/test-dom.ts';
import { queryClient, refreshQueries } from '../../service/query-client.ts';
import { clientBootstrapQuery } from '../../service/runtime-config.ts';
import { setUser } from '../../service/session/current-user.ts';
import { setCompanionPresence } from '../workspace/coach-dashboard.ts';
import { CompanionPresence } from './companion-presence.tsx';

let root: Root;
let profile: object;
let beats: number;

beforeEach(() => {
  vi.useFakeTimers();
  beats = 0;
  vi.stubGlobal('fetch', async ({ url }: Request) => {
    if (url.endsWith('/heartbeat')) beats += 1;
    return Response.json({ code: 0, data: url.endsWith('/profile') ? profile : null });
  });
  setUser({ id: 7, nickname: '橘子汽水' });
  root = testRoot();
});
afterEach(() => {
  act(() => root.unmount());
  queryClient.clear();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const show = async () => {
  await act(() =>
    root.render(
      <QueryClientProvider client={queryClient}>
        <CompanionPresence />
      </QueryClientProvider>,
    ),
  );
  await pass(100);
};

describe('the companion heartbeat', () => {
  test.each([
    ['takes orders', { online: true, presence_state: 'accepting' }, 3],
    ['is away', { online: false, presence_state: 'away' }, 3],
    ['rests', { online: false, presence_state: 'resting' }, 0],
    ['is under review', { status: 0, online: true }, 0],
    ['is another user', { user_id: 8, online: true }, 0],
  ])('for a companion who %s', async (_, fields, expected) => {
    profile = { user_id: 7, status: 1, ...fields };
    await show();
    await pass(40_000);
    expect(beats).toBe(expected);
  });

  test('stops when the companion chooses to rest, and resumes when they return', async () => {
    profile = { user_id: 7, status: 1, online: true };
    await show();
    await act(() => dispatchEvent(new Event('focus')));
    expect(beats).toBe(2);

    // The profile still has the old state.
    await act(() => setCompanionPresence('resting'));
    await pass(60_000);
    expect(beats).toBe(2);
    await act(() => setCompanionPresence('away'));
    await pass(100);
    expect(beats).toBe(3);
  });

  test('goes on after an outage, in which the service has taken the companion offline', async () => {
    profile = { user_id: 7, status: 1, presence_state: 'accepting', online: true };
    await show();
    beats = 0;
    profile = {
      ...profile,
      get online() {
        return beats > 0;
      },
    };
    // A screen reads the profile before the next heartbeat.
    await act(() => refreshQueries(['coach-profile']));
    beats = 0;
    await pass(40_000);
    expect(beats).toBe(2);
  });

  test('is not sent during maintenance', async () => {
    profile = { user_id: 7, status: 1, online: true };
    queryClient.setQueryData(clientBootstrapQuery.queryKey, { sections: { maintenance: { enabled: true } } });
    await show();
    await pass(40_000);
    expect(beats).toBe(0);
  });
});
