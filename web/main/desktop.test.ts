import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startDesktopProcess, startSignedIn, TOKENS } from '../../tests/desktop-process.ts';

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'log').mockReturnValue();
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test.each(['auth:show-window', 'auth:logout'])(
  '%s of the login page shows it once the splash has left',
  async (wish) => {
    const { windows, say, pass } = await startDesktopProcess();
    say('login', wish);
    await pass(2400);
    expect([windows.splash?.isVisible(), windows.login?.isVisible()]).toEqual([true, false]);
    await pass(100);
    expect([windows.splash, windows.login?.isVisible()]).toEqual([undefined, true]);
  },
);

test('a login page that says nothing is shown after 8 s, however often the application is started', async () => {
  const { app, windows, pass } = await startDesktopProcess();
  app.emit('second-instance', {}, ['zovo']);
  await pass(7900);
  expect(windows.login?.isVisible()).toBe(false);
  await pass(400);
  expect(windows.login?.isVisible()).toBe(true);
});

test('behind the splash the main window waits for its own page, 12 s at most', async () => {
  const { windows, say, pass } = await startDesktopProcess();
  say('login', 'auth:already-logged-in');
  expect(windows.login).toBeUndefined();
  say('main', 'chat:open');
  say('chat', 'startup:ready');
  await pass(11_900);
  expect(windows.main?.isVisible()).toBe(false);
  await pass(400);
  expect(windows.main?.isVisible()).toBe(true);
});

test('tokens are handed over once, and not at all after signing out', async () => {
  const { windows, say, pass } = await startDesktopProcess();
  say('login', 'auth:login-success', null);
  expect(windows.main).toBeUndefined();
  say('login', 'auth:login-success', TOKENS);
  expect(say('main', 'auth:consume-pending-tokens')).toEqual(TOKENS);
  expect(say('main', 'auth:consume-pending-tokens')).toBeNull();

  say('main', 'chat:open');
  await pass(0);
  say('chat', 'auth:login-success', TOKENS);
  expect(windows.main?.webContents.sent).toContainEqual(['app:navigate', 'discover']);
  say('main', 'auth:logout');
  await pass(3000);
  expect([windows.main, windows.login?.isVisible()]).toEqual([undefined, true]);
  expect(say('login', 'auth:consume-pending-tokens')).toBeNull();
  expect(windows.chat).toBeDefined();
});

test('who signs in while the last sign-out still waits for acceleration to stop stays signed in', async () => {
  const { windows, say, pass } = await startDesktopProcess();
  const { AccHelperClient } = await import('./acceleration/client.ts');
  let stopped = (_status: 'idle') => {};
  const waiting = new Promise<'idle'>((resolve) => {
    stopped = resolve;
  });
  vi.spyOn(AccHelperClient.prototype, 'refreshRuntimeStatus').mockReturnValue(waiting);
  say('login', 'auth:logout');
  say('login', 'auth:login-success', TOKENS);
  stopped('idle');
  await pass(100);
  expect(windows.login).toBeUndefined();
  expect(say('main', 'auth:consume-pending-tokens')).toEqual(TOKENS);
});

test('links of others open nothing before somebody is signed in', async () => {
  const { app, windows, say } = await startDesktopProcess();
  app.emit('second-instance', {}, ['zovo', 'zovo://service-order?id=1']);
  expect(Object.keys(windows)).toEqual(['splash', 'login', 'updater']);
  say('login', 'auth:already-logged-in');
  app.emit('second-instance', {}, ['zovo', 'zovo://chat']);
  expect(windows.chat?.webContents.getURL()).toBe('app://./chat');
});

test('an update keeps the main window hidden, whatever wants to show it', async () => {
  const { app, windows } = await startSignedIn();
  const { setUpdateWindowMode } = await import('./show.ts');
  setUpdateWindowMode(true);
  app.emit('second-instance', {}, ['zovo']);
  expect(windows.main?.isVisible()).toBe(false);
  setUpdateWindowMode(false);
  expect(windows.main?.isVisible()).toBe(true);
});

test('a page that hangs delays quitting by 3 s', async () => {
  const { app, windows, pass, say } = await startSignedIn();
  const exited = vi.fn();
  app.exited.then(exited);
  say('main', 'window:quit');
  await pass(1000);
  say('main', 'auth:logout'); // its session has just ended
  await pass(1900);
  expect([windows.login, exited.mock.calls]).toEqual([undefined, []]);
  await pass(200);
  expect(exited).toHaveBeenCalledWith(0);
});

test('while acceleration can not be stopped nobody quits or signs out', async () => {
  const { app, windows, say, pass, errorBoxes } = await startSignedIn();
  const { AccHelperClient } = await import('./acceleration/client.ts');
  vi.spyOn(AccHelperClient.prototype, 'stop').mockResolvedValue({ ok: false, error: '忙' });
  say('main', 'acc:set-session', 'session', 'token', 1);
  app.quit();
  await pass(100);
  say('main', 'auth:logout');
  await pass(100);
  expect(await say('main', 'auth:prepare-logout')).toBe(false);
  expect(errorBoxes()).toEqual(Array(3).fill('停止加速失败'));
  expect(windows.main?.isVisible()).toBe(true);
});

test('on Windows a crashed page ends the application, with one message', async () => {
  const { app, pass, errorBoxes } = await startSignedIn({ isWindows: true });
  app.emit('render-process-gone', {}, {}, { reason: 'killed', exitCode: 1 });
  for (const exitCode of [5, 6]) app.emit('render-process-gone', {}, {}, { reason: 'crashed', exitCode });
  await pass(100);
  expect(errorBoxes()).toEqual(['ZOVO 启动失败']);
  expect(await app.exited).toBe(1);
});

test('the heartbeat of an acceleration starts once and ends only with a confirmed stop', async () => {
  const { say, pass } = await startSignedIn();
  const { AccHelperClient } = await import('./acceleration/client.ts');
  const stop = vi.spyOn(AccHelperClient.prototype, 'stop').mockResolvedValue({ ok: false, error: '忙' });
  const beats = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response());
  say('main', 'auth:sync-token', 'jwt');
  for (const id of ['first', 'second']) say('main', 'acc:set-session', id, 'token', 1);
  expect(beats).toHaveBeenCalledTimes(1);
  expect(await say('main', 'acc:stop')).toEqual({ ok: false, error: '忙' });
  await pass(180_000);
  expect(beats.mock.lastCall?.[1]).toMatchObject({
    headers: { Authorization: 'Bearer jwt' },
    body: '{"session_id":"second"}',
  });
  stop.mockResolvedValue({ ok: true });
  await say('main', 'acc:stop');
  await pass(360_000);
  expect(beats).toHaveBeenCalledTimes(2);
});
