// @vitest-environment happy-dom
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { beforeSessionEnds, sessionEnd, untilSessionEnds } from './session-end.ts';
import { signOut } from './sign-out.ts';
import { hasToken, setTokens } from './tokens.ts';

afterEach(() => vi.unstubAllGlobals());

interface Around {
  stopped?: boolean;
  status?: number;
}

// The last column lists who was told, in order. A row that stops early also shows what must not
// happen: after the 500 answer there is no "login page", and after the refused stop neither voice
// nor the service hears anything.
test.each<[string, Around, { regardless?: true }, unknown, string]>([
  ['stops acceleration and voice before it ends the session', {}, {}, true, 'accelerator, voice, service, login page'],
  ['is cancelled when acceleration cannot be stopped', { stopped: false }, {}, false, 'accelerator'],
  ['fails when the service refuses', { status: 500 }, {}, 'failed', 'accelerator, voice, service'],
  [
    'ignores a refusal with the option regardless',
    { status: 500 },
    { regardless: true },
    true,
    'accelerator, voice, service, login page',
  ],
])('signing out %s', async (_, { stopped = true, status = 200 }, options, result, expected) => {
  const told: string[] = [];
  const tell = <T>(whom: string, answer: T) => {
    // The suffix makes the order check cover the token too. If signOut cleared it before the
    // request, the entry would read "service without a token" and the joined text would no longer
    // match.
    told.push(whom + (hasToken() ? '' : ' without a token'));
    return answer;
  };
  vi.stubGlobal('fetch', async () => tell('service', Response.json({ code: 0 }, { status })));
  vi.stubGlobal('auth', {
    syncAuthToken: () => {},
    async prepareLogout() {
      tell('accelerator', stopped);
      sessionEnd.begin();
      // finish runs the registered tasks, which is how "voice" gets between "accelerator" and
      // "service". cancel replaces the aborted controller, so the signal is fresh again when the
      // user stays.
      await (stopped ? sessionEnd.finish('sign-out') : sessionEnd.cancel());
      return stopped;
    },
    // Pushed directly, since the token is already gone here and tell would add its suffix.
    logout: () => told.push('login page'),
  });
  setTokens('access', 'refresh');
  // The task rejects on purpose: finish must swallow that and let the sign-out go on. The task set
  // is shared by the whole module, so the returned function removes the task before the next row
  // runs.
  onTestFinished(beforeSessionEnds(() => tell('voice', Promise.reject(new Error('离开失败')))));
  expect(await signOut(options).catch(() => 'failed')).toBe(result);
  expect(told.join(', ')).toBe(expected);
  // After true the token is gone and the signal stays aborted. After false or "failed" the token
  // is kept and the signal is a new one that isn't aborted.
  expect([hasToken(), untilSessionEnds().aborted]).toEqual([result !== true, result === true]);
});

test('a browser, too, starts nothing that needs the session once the sign-out has begun', async () => {
  vi.stubGlobal('location', { assign() {} });
  vi.stubGlobal('fetch', async () => Response.json({ code: 500 }, { status: 500 }));
  const ending: boolean[] = [];
  // Without a stubbed auth, signOut calls begin and finish itself. The task records true while it
  // runs; the 500 answer then leads to cancel, so the last reading is false.
  onTestFinished(beforeSessionEnds(async () => ending.push(untilSessionEnds().aborted)));
  await signOut().catch(() => {});
  expect([...ending, untilSessionEnds().aborted]).toEqual([true, false]);
});
