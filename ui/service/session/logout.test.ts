// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { logoutCurrentSession, signOutSaying, takeFarewell } from './logout.ts';
import { beforeSessionEnds, sessionEnd, untilSessionEnds } from './session-end.ts';
import { hasToken, isRemembered, setTokens } from './tokens.ts';

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

interface Around {
  stopped?: boolean;
  status?: number;
  silent?: boolean;
}

test.each<[string, Around, boolean, string]>([
  ['stops acceleration and voice before it ends the session', {}, true, 'accelerator, voice, service, login page'],
  ['is cancelled when acceleration cannot be stopped', { stopped: false }, false, 'accelerator'],
  ['succeeds when the service refuses', { status: 500 }, true, 'accelerator, voice, service, login page'],
  ['succeeds when the service is silent', { silent: true }, true, 'accelerator, voice, service, login page'],
])('signing out %s', async (_, { stopped = true, status = 200, silent = false }, result, expected) => {
  const told: string[] = [];
  const tell = <T>(whom: string, answer: T) => {
    told.push(whom + (hasToken() ? '' : ' without a token') + (isRemembered() ? ', still remembered' : ''));
    return answer;
  };
  vi.stubGlobal('fetch', () => {
    const answer = Promise.resolve(Response.json({ code: 0 }, { status }));
    return tell('service', silent ? new Promise(() => {}) : answer);
  });
  vi.stubGlobal('auth', {
    syncAuthToken: () => {},
    async prepareLogout() {
      tell('accelerator', stopped);
      sessionEnd.begin();
      await (stopped ? sessionEnd.finish('sign-out') : sessionEnd.cancel());
      return stopped;
    },
    logout: () => told.push('login page'),
  });
  setTokens('access', 'refresh', true);
  onTestFinished(beforeSessionEnds(() => tell('voice', Promise.reject(new Error('离开失败')))));
  // The user clicks again, since stopping takes a while.
  const signedOut = Promise.all([signOutSaying('密码已修改'), logoutCurrentSession(), logoutCurrentSession()]);
  await vi.advanceTimersByTimeAsync(5000);
  expect(await signedOut).toEqual([undefined, result, result]);
  expect(takeFarewell()).toBe(result ? '密码已修改' : '');
  expect(told.join(', ')).toBe(expected);
  expect([hasToken(), isRemembered(), untilSessionEnds().aborted]).toEqual([!result, !result, result]);
});

test('a browser, too, starts nothing that needs the session once the sign-out has begun', async () => {
  vi.stubGlobal('location', { assign() {} });
  vi.stubGlobal('fetch', async () => Response.json({ code: 0 }));
  const ending: boolean[] = [];
  onTestFinished(beforeSessionEnds(async () => ending.push(untilSessionEnds().aborted)));
  await logoutCurrentSession();
  expect(ending).toEqual([true]);
});
