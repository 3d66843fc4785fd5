// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { Router } from '../kit/router.ts';
import { followNavigation } from './follow-navigation.ts';

test('followNavigation accepts only routes of the main window', async () => {
  const go = vi.fn<(route: string) => Promise<void>>();
  // Registering the listener makes it the implementation of `go`, so `await go(route)` runs it to
  // its end.
  vi.stubGlobal('appNavigation', { onNavigate: (listener: typeof go) => go.mockImplementation(listener) });
  const push = vi.fn();
  followNavigation(Promise.resolve({ push, onFailed: vi.fn() } as unknown as Router));
  // The first five must be refused despite percent-encoding, `..` or a trailing slash. Only the
  // last passes, gaining a leading slash and keeping its query.
  for (const route of [
    'voice-overlay',
    'updater/?a=1',
    '/tray%2Dnotification',
    'x/../updater',
    'chat/',
    'discover?tab=2',
  ])
    await go(route);
  expect(push.mock.calls).toEqual([['/discover?tab=2']]);
});
