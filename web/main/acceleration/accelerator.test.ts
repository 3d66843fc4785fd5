/*
 * Runs the accelerator's IPC handlers against a mocked `net.fetch` and compares the requests that
 * reach the service. Tests speak as a page through `say`, move a fake clock with `later` and read
 * the outcome from `sent`. The handlers are registered once, so the session, its timer and the
 * remembered session ids are module state that the tests share.
 */
import { net } from 'electron';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { IpcChannels, type Send } from '../../../bridge/channels.ts';
import { openMainWindow } from '../../../tests/helpers/desktop-process.ts';
import { lifecycle } from '../shell.ts';
import { registerAccelerator, stopAccelerationForExit } from './accelerator.ts';
import { AccHelperClient } from './client.ts';

registerAccelerator();
const { acc, auth } = IpcChannels;
const main = await openMainWindow();
const say = (channel: Send<unknown[]>, ...args: unknown[]) => main.webContents.hear(channel.name, ...args);

const service = vi.spyOn(net, 'fetch');
/** The page, asked to renew an expired token: the user's session has ended. */
const renewal = vi.spyOn(main.webContents, 'executeJavaScript').mockResolvedValue(undefined);
const answers = (status: number) => async () => new Response(null, { status });
/**
 * A request to `/api/accelerator/stop` for session s2 becomes "stop s2 Bearer jwt".
 */
const sent = () =>
  service.mock.calls.map(([url, options]) => {
    const { session_id } = JSON.parse(String(options?.body));
    return `${String(url).split('/').at(-1)} ${session_id} ${new Headers(options?.headers).get('authorization')}`;
  });
const later = (ms: number) => vi.advanceTimersByTimeAsync(ms);

beforeEach(async () => {
  vi.useFakeTimers();
  for (const output of ['log', 'warn'] as const) vi.spyOn(console, output).mockReturnValue();
  service.mockReset().mockImplementation(answers(200));
  // On Windows a stop would ask for administrator rights.
  vi.spyOn(AccHelperClient.prototype, 'stop').mockReset().mockResolvedValue({ ok: true });
  say(auth.SYNC_TOKEN, 'jwt');
  // A timer left over would make the next `SET_SESSION` skip its immediate heartbeat. The stop
  // comes before the real timers return, since the interval belongs to the fake clock.
  return async () => {
    await stopAccelerationForExit();
    vi.useRealTimers();
  };
});

describe('acceleration session', () => {
  test('is kept alive from its start, and at once after the system has slept, until the service refuses it', async () => {
    say(acc.SET_SESSION, 's1', 'grant', 3);
    await later(180_000);
    say(acc.SET_SESSION, 's2', 'grant', 3);
    lifecycle.emit('resume');
    await later(0);
    service.mockRejectedValueOnce(new Error('offline'));
    await later(180_000);
    service.mockImplementationOnce(answers(401));
    // Two intervals: the first heartbeat gets the 401 and ends the session; the second passes
    // without a request because the timer was cleared.
    await later(360_000);
    expect(sent()).toEqual([
      'heartbeat s1 Bearer jwt',
      'heartbeat s1 Bearer jwt',
      'heartbeat s2 Bearer jwt',
      'heartbeat s2 Bearer jwt',
      'heartbeat s2 Bearer jwt',
      'stop s2 Bearer jwt',
    ]);
  });

  test.each([
    ['is slow to renew', () => new Promise(() => {})],
    ['can’t renew in an outage', () => Promise.reject(new Error('Refreshing failed with status 502'))],
  ])('outlasts an expired token that the page %s', async (_, renew) => {
    renewal.mockImplementationOnce(renew);
    service.mockImplementationOnce(answers(401));
    say(acc.SET_SESSION, 's1', 'grant', 3);
    await later(180_000);
    // A stop would have cleared the timer, so the second heartbeat shows that the session was
    // kept.
    expect(sent()).toEqual(['heartbeat s1 Bearer jwt', 'heartbeat s1 Bearer jwt']);
  });

  test('ignores a refusal that arrives after it was replaced', async () => {
    service.mockImplementationOnce(async () => {
      // The timer is already set when the first heartbeat goes out, so s2 replaces s1 without a
      // request of its own until the next interval. The 500 belongs to s1 and must not stop s2.
      say(acc.SET_SESSION, 's2', 'grant', 3);
      return new Response(null, { status: 500 });
    });
    say(acc.SET_SESSION, 's1', 'grant', 3);
    await later(180_000);
    expect(sent()).toEqual(['heartbeat s1 Bearer jwt', 'heartbeat s2 Bearer jwt']);
  });

  test('is kept until the library has confirmed the stop, and is then settled once', async () => {
    const stop = vi.spyOn(AccHelperClient.prototype, 'stop').mockResolvedValueOnce({ ok: false, error: '忙' });
    say(acc.SET_SESSION, 's1', 'grant', 3);
    expect(await stopAccelerationForExit()).toBe(false);
    await later(180_000);
    service.mockImplementation(answers(500));
    // Both calls share one stop, the second after the failed one. The 500 leaves the settlement
    // unconfirmed, but the session is already cleared, so the call after them has nothing to stop
    // or settle.
    expect(await Promise.all([stopAccelerationForExit(), stopAccelerationForExit()])).toEqual([true, true]);
    expect(await stopAccelerationForExit()).toBe(true);
    expect(stop).toHaveBeenCalledTimes(2);
    expect(sent().map((line) => line.split(' ')[0])).toEqual(['heartbeat', 'heartbeat', 'stop']);
  });

  test.each([
    [200, 'once'],
    [404, 'once'],
    [503, 'until the service answers'],
  ])('whose run has ended by itself is settled, with the answer %i %s', async (status, times) => {
    // The last settled id outlives a test: with one id for all rows, the 404 row would send no
    // stop after the 200 row.
    const session = `ended-${status}`;
    say(acc.SET_SESSION, session, 'grant', 3);
    say(acc.START, 3); // fails at once: this isn't Windows
    service.mockImplementation(answers(status));
    // Three intervals. 200 and 404 both mark the session as settled, so later ticks send nothing;
    // after a 503 each tick tries again.
    await later(540_000);
    const stops = times === 'once' ? 1 : 3;
    expect(sent()).toEqual([`heartbeat ${session} Bearer jwt`, ...Array(stops).fill(`stop ${session} Bearer jwt`)]);
  });

  test('is settled also if a page hands it over while an exit checks that nothing runs', async () => {
    vi.spyOn(AccHelperClient.prototype, 'refreshRuntimeStatus').mockImplementationOnce(async () => {
      // The session arrives after the first `hasSession` check, so `stopSession` must look again
      // before it trusts "idle".
      say(acc.SET_SESSION, 's1', 'grant', 3);
      return 'idle';
    });
    expect(await stopAccelerationForExit()).toBe(true);
    expect(sent()).toEqual(['heartbeat s1 Bearer jwt', 'stop s1 Bearer jwt']);
  });

  test('sends nothing without a token', async () => {
    say(auth.SYNC_TOKEN, '');
    say(acc.SET_SESSION, 's1', 'grant', 3);
    await later(180_000);
    expect(await stopAccelerationForExit()).toBe(true);
    expect(service).not.toHaveBeenCalled();
  });
});
