/*
 * Starts the desktop process against a simulated Electron and checks it from outside: which
 * windows exist and show, what their pages are sent, and when the application exits. Each test
 * makes its own start through a helper, then speaks for a named window with say, raises
 * application events with emit and lets time go by with pass. Limits are checked shortly before
 * and shortly after they run out, so the waits within a test add up. Tests about acceleration
 * replace methods on the prototype of its client, which reaches the instance that the process
 * uses.
 */
import { existsSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import type { WebContents } from '../../standins/electron/electron.ts';
import { removeFolder } from '../../standins/electron/remove-folder.ts';
import { startDesktopProcess, startSignedIn, stopTime, TOKENS } from '../../tests/helpers/desktop-process.ts';

// Applies to the whole file. The heartbeat test alone passes 180 s and then 360 s, which would be
// nine minutes of real waiting.
stopTime();

describe('start-up and sign-in', () => {
  test.each(['auth:show-window', 'auth:logout'])(
    '%s from the login page shows its window once the splash has closed',
    async (wish) => {
      const { windows, say, pass } = await startDesktopProcess();
      say('LoginWindow', wish);
      await pass(2400);
      // The wish was made at the very start, yet at 2.4 s the splash still holds the login window
      // back. By 2.5 s the splash is closed, not just hidden: its entry is undefined.
      expect([windows.StartupSplash?.isVisible(), windows.LoginWindow?.isVisible()]).toEqual([true, false]);
      await pass(100);
      expect([windows.StartupSplash, windows.LoginWindow?.isVisible()]).toEqual([undefined, true]);
    },
  );

  test('an unresponsive login page is shown after 8 s, however often the application is started', async () => {
    const { app, windows, pass } = await startDesktopProcess();
    // Starting the application again would normally bring a window forward. Here it must neither
    // show the unfinished login page nor restart the wait: the page is still hidden at 7.9 s and
    // visible by 8.3 s.
    app.emit('second-instance', {}, ['zovo']);
    await pass(7900);
    expect(windows.LoginWindow?.isVisible()).toBe(false);
    await pass(400);
    expect(windows.LoginWindow?.isVisible()).toBe(true);
  });

  test('behind the splash the main window waits for its own page, 12 s at most', async () => {
    const { windows, say, pass } = await startDesktopProcess();
    say('LoginWindow', 'auth:already-logged-in');
    // The login window is gone at once, without any time passing, as soon as its page reports an
    // existing session.
    expect(windows.LoginWindow).toBeUndefined();
    say('MainWindow', 'chat:open');
    // This message comes from the chat's page, so it must not count as the main page being ready.
    // The main window is still hidden at 11.9 s and shows by 12.3 s, when the limit has run out.
    say('ChatWindow', 'startup:ready');
    await pass(11_900);
    expect(windows.MainWindow?.isVisible()).toBe(false);
    await pass(400);
    expect(windows.MainWindow?.isVisible()).toBe(true);
  });

  test('tokens are handed over once, and not at all after signing out', async () => {
    const { windows, say, pass } = await startDesktopProcess();
    // A success without tokens is not a sign-in, so no main window may open for it.
    say('LoginWindow', 'auth:login-success', null);
    expect(windows.MainWindow).toBeUndefined();
    say('LoginWindow', 'auth:login-success', TOKENS);
    expect(say('MainWindow', 'auth:consume-pending-tokens')).toEqual(TOKENS);
    expect(say('MainWindow', 'auth:consume-pending-tokens')).toBeNull();

    say('MainWindow', 'chat:open');
    await pass(0);
    // This sign-in comes from another window while the main one is open, so the main page is told
    // to navigate instead of being created anew. Its tokens are not consumed before the sign-out
    // begins.
    say('ChatWindow', 'auth:login-success', TOKENS);
    expect(windows.MainWindow?.webContents.sent).toContainEqual(['app:navigate', 'discover']);
    // The reply is not awaited: pending tokens must be dropped as soon as the sign-out is being
    // prepared, so the very next request already gets null.
    void say('MainWindow', 'auth:prepare-logout');
    expect(say('MainWindow', 'auth:consume-pending-tokens')).toBeNull();
    say('MainWindow', 'auth:logout');
    await pass(3000);
    expect([windows.MainWindow, windows.LoginWindow?.isVisible()]).toEqual([undefined, true]);
    // Signing out closes the main window but leaves the chat window open.
    expect(windows.ChatWindow).toBeDefined();
  });

  test('a user who signs in while the last sign-out waits for acceleration to stop stays signed in', async () => {
    const { windows, say, pass } = await startDesktopProcess();
    const { AccHelperClient } = await import('./acceleration/client.ts');
    // The promise's executor runs at once, so this already holds the resolver when it is called
    // below. Until then the sign-out hangs on the status of the acceleration.
    let stopped = (_status: 'idle') => {};
    const waiting = new Promise<'idle'>((resolve) => {
      stopped = resolve;
    });
    vi.spyOn(AccHelperClient.prototype, 'refreshRuntimeStatus').mockReturnValue(waiting);
    say('LoginWindow', 'auth:logout');
    say('LoginWindow', 'auth:login-success', TOKENS);
    // Only now can the sign-out go on, after the newer sign-in. It must notice that it is
    // outdated: otherwise it would bring back the login window and discard the new tokens.
    stopped('idle');
    await pass(100);
    expect(windows.LoginWindow).toBeUndefined();
    expect(say('MainWindow', 'auth:consume-pending-tokens')).toEqual(TOKENS);
  });

  test('keeps the timers of hidden pages on time, with a switch that comes before everything else', async () => {
    const { standin } = await startDesktopProcess();
    const name = 'app.commandLine.appendSwitch';
    // Index 0 demands that the switch is the first recorded call of all. A search through the
    // calls would also accept it too late to have an effect.
    expect(standin.calls[0]).toEqual([name, 'disable-features', 'IntensiveWakeUpThrottling']);
  });

  test('on Windows it shares its taskbar button with the shortcuts that the installer makes', async () => {
    const { standin } = await startDesktopProcess({ isWindows: true });
    // The id is read from the installer's configuration, so changing it there or in the start-up
    // code alone fails this test. The path is relative to the working directory.
    const { appId } = JSON.parse(readFileSync('electron-builder.json', 'utf8'));
    expect(standin.calls).toContainEqual(['app.setAppUserModelId', appId]);
  });

  test('deep links open nothing before sign-in', async () => {
    const { app, windows, say } = await startDesktopProcess();
    app.emit('second-instance', {}, ['zovo', 'zovo://service-order?id=1']);
    // The whole list is compared, so neither a main window nor a chat window may have been created
    // for the link.
    expect(Object.keys(windows)).toEqual(['StartupSplash', 'LoginWindow', 'UpdaterWindow']);
    say('LoginWindow', 'auth:already-logged-in');
    app.emit('second-instance', {}, ['zovo', 'zovo://chat']);
    expect(windows.ChatWindow?.webContents.getURL()).toBe('app://./chat');
  });

  // The links are compared after they are resolved: %63 is the letter c and the dots drop out, so
  // the third one also names the chat and keeps its query. The last two name other pages, which a
  // link may not open, however they are spelled.
  test.each([
    ['zovo://chat/', 'app://./chat'],
    ['zovo://chat?userId=2', 'app://./chat?userId=2'],
    ['zovo://x/../%63hat/?userId=2', 'app://./chat?userId=2'],
    ['zovo://x/../voice-overlay', undefined],
    ['zovo://updater/', undefined],
  ])('the link %s leaves the main window where it is, and opens the chat at %s', async (link, chat) => {
    const { app, windows, say, pass } = await startSignedIn();
    // A link can arrive on the command line of a further start or from a page. Both ways must give
    // the same result.
    for (const follow of [
      () => app.emit('second-instance', {}, ['zovo', link]),
      () => say('MainWindow', 'app:open-in-main', link),
    ]) {
      follow();
      await pass(0);
      expect(windows.ChatWindow?.webContents.getURL()).toBe(chat);
      // Closed between the rounds, so that the second way has to open the chat itself and can't
      // pass on the window left by the first.
      windows.ChatWindow?.close();
    }
    expect(windows.MainWindow?.webContents.sent.map(([channel]) => channel)).not.toContain('app:navigate');
  });

  test('with an expired session the login window waits for the splash to close', async () => {
    const { windows, say, pass } = await startDesktopProcess();
    say('LoginWindow', 'auth:already-logged-in');
    // The session turns out to be expired while the splash is still up. Closing the main window
    // must not let the login window out early: it waits for the same 2.5 s as at a normal start.
    say('MainWindow', 'auth:logout');
    await pass(2000);
    expect([windows.StartupSplash?.isVisible(), windows.LoginWindow?.isVisible()]).toEqual([true, false]);
    await pass(500);
    expect([windows.StartupSplash, windows.LoginWindow?.isVisible()]).toEqual([undefined, true]);
  });
});

/** A user data folder that persists across the application's starts within one test. */
function lastingFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'desktop-'));
  // Ties the removal to the test that is running, so this function can only be called from within
  // a test.
  onTestFinished(() => removeFolder(folder));
  return folder;
}

describe('instances and the main window', () => {
  test('a second instance hands over its command line and quits without a window', async () => {
    const userData = lastingFolder();
    // The parent's pid plays the first instance, as it belongs to another process that is running.
    writeFileSync(join(userData, 'instance'), String(process.ppid));
    const { app, windows } = await startDesktopProcess({ userData });
    // The further start leaves its mark in the shared folder for the first instance, and creates
    // no window of its own.
    expect([Object.keys(windows), existsSync(join(userData, 'further-start'))]).toEqual([[], true]);
    expect(await app.exited).toBe(0);
  });

  test('the main window keeps its width, and opens again where it was left', async () => {
    const userData = lastingFolder();
    const first = await startSignedIn({ userData });
    const main = first.windows.MainWindow;
    main?.setBounds({ x: 100, y: 50 });
    // The drag asks for 1500 by 800. Only the height is taken over, and the width stays at 1240.
    main?.drag('bottom-right', { x: 100, y: 50, width: 1500, height: 800 });
    const left = { x: 100, y: 50, width: 1240, height: 800 };
    expect(main?.getBounds()).toEqual(left);
    // Closing while maximized checks that both are saved: the state, and the bounds to return to.
    // If the current bounds were saved instead, the next start would lose the 1240 by 800.
    main?.maximize();
    main?.close();
    first.app.exit();

    const again = (await startSignedIn({ userData })).windows.MainWindow;
    expect([again?.getNormalBounds(), again?.isMaximized()]).toEqual([left, true]);
  });

  test('an update keeps the main window hidden, whatever tries to show it', async () => {
    const { app, windows } = await startSignedIn();
    const { setUpdateWindowMode } = await import('./windows/show.ts');
    setUpdateWindowMode(true);
    app.emit('second-instance', {}, ['zovo']);
    expect(windows.MainWindow?.isVisible()).toBe(false);
    setUpdateWindowMode(false);
    // Nothing asks for the window again after the update mode ends. Switching the mode off is
    // enough to show it.
    expect(windows.MainWindow?.isVisible()).toBe(true);
  });
});

describe('quitting', () => {
  test('a page that hangs delays quitting by 3 s', async () => {
    const { app, windows, pass, say } = await startSignedIn();
    const exited = vi.fn();
    app.exited.then(exited);
    say('MainWindow', 'window:quit');
    await pass(1000);
    say('MainWindow', 'auth:logout'); // its session has just ended
    await pass(1900);
    // 2.9 s after the request the page still holds up the exit, and the sign-out in between has
    // not opened a login window. At 3.1 s the application is gone, with code 0.
    expect([windows.LoginWindow, exited.mock.calls]).toEqual([undefined, []]);
    await pass(200);
    expect(exited).toHaveBeenCalledWith(0);
  });

  test('quitting and signing out are blocked while acceleration cannot be stopped', async () => {
    const { app, windows, say, pass, errorBoxes } = await startSignedIn();
    const { AccHelperClient } = await import('./acceleration/client.ts');
    const page = vi.spyOn(windows.MainWindow?.webContents as WebContents, 'executeJavaScript');
    // Judges by the last script run in the main page: one that calls cancel() lifts the ban on
    // starting an acceleration.
    const isAllowedToStart = () => page.mock.lastCall?.[0].includes('cancel()');
    vi.spyOn(AccHelperClient.prototype, 'stop').mockResolvedValue({ ok: false, error: '忙' });
    // With a session set there is something to stop, so the failing stop matters to quitting and
    // to signing out.
    say('MainWindow', 'acc:set-session', 'session', 'token', 1);
    app.quit();
    // A second request while the first is still being handled must not bring a second message.
    app.quit();
    await pass(100);
    expect([errorBoxes().length, isAllowedToStart()]).toEqual([1, true]);
    say('MainWindow', 'auth:logout');
    await pass(100);
    expect([await say('MainWindow', 'auth:prepare-logout'), isAllowedToStart()]).toEqual([false, true]);
    // One message for the two quits together, one for the logout and one for its preparation make
    // three.
    expect(errorBoxes()).toEqual(Array(3).fill('停止加速失败'));
    expect(windows.MainWindow?.isVisible()).toBe(true);
  });

  test.each<[string, (say: () => unknown) => Promise<unknown>]>([
    ['hangs', () => new Promise(() => {})],
    ['is reloaded', () => Promise.reject(new Error('Execution context was destroyed'))],
    ['starts an acceleration meanwhile', async (start) => start()],
  ])('signing out waits 4 s at most for a page that %s, and nothing accelerates then', async (_, behave) => {
    const { windows, say, pass } = await startSignedIn();
    const { AccHelperClient } = await import('./acceleration/client.ts');
    const stop = vi.spyOn(AccHelperClient.prototype, 'stop').mockResolvedValue({ ok: true });
    const start = vi.fn(() => say('MainWindow', 'acc:set-session', 'session', 'token', 1));
    // Each script that the process runs in the page is answered by the behaviour under test. The
    // starting page begins an acceleration only for a script that contains finish, that is, in the
    // middle of the sign-out.
    vi.spyOn(windows.MainWindow?.webContents as WebContents, 'executeJavaScript').mockImplementation((code) =>
      behave(() => code.includes('finish') && start()),
    );
    const prepared = vi.fn();
    // Not awaited, because the answer may need the time that is passed below.
    void Promise.resolve(say('MainWindow', 'auth:prepare-logout')).then(prepared);
    await pass(4000);
    expect(prepared).toHaveBeenCalledWith(true);
    // An acceleration begun meanwhile has to be stopped again. A page that hangs or is reloaded
    // never calls start, so there the client's stop must not be called either.
    expect(stop).toHaveBeenCalledTimes(start.mock.calls.length);
  });

  test('on Windows a crashed page ends the application, with one message, even if acceleration can’t stop', async () => {
    const { app, pass, say, errorBoxes } = await startSignedIn({ isWindows: true });
    const { AccHelperClient } = await import('./acceleration/client.ts');
    // This stop never settles, so an exit that waited for it without a limit would never come.
    vi.spyOn(AccHelperClient.prototype, 'stop').mockReturnValue(new Promise(() => {}));
    say('MainWindow', 'acc:set-session', 'session', 'token', 1);
    app.emit('render-process-gone', {}, {}, { reason: 'killed', exitCode: 1 });
    // Several pages can go down together. The three events lead to one message and a single exit
    // with code 1.
    for (const exitCode of [5, 6]) app.emit('render-process-gone', {}, {}, { reason: 'crashed', exitCode });
    await pass(5000);
    expect(errorBoxes()).toEqual(['ZOVO 启动失败']);
    expect(await app.exited).toBe(1);
  });

  test('an SVG whose process crashes is given up after 5 s, and the application goes on without its window', async () => {
    const { app, BrowserWindow, pass, say, errorBoxes } = await startSignedIn({ isWindows: true });
    const openWindows = () => BrowserWindow.getAllWindows().map(({ id }) => id);
    const before = openWindows();
    // The expectation is attached before the crash, so the rejection is already handled when it
    // comes. It is awaited further down, once the 5 s are over.
    const refused = expect(say('MainWindow', 'pictures:draw-svg', 'data:image/svg+xml,')).rejects.toThrow(
      '图片过于复杂',
    );
    const drawing = BrowserWindow.getAllWindows().at(-1);
    expect([openWindows().length, drawing?.isVisible()]).toEqual([before.length + 1, false]);
    // The event names the drawing window's own contents. That tells it apart from the crash of an
    // ordinary page, which would end the application on Windows.
    app.emit('render-process-gone', {}, drawing?.webContents, { reason: 'crashed', exitCode: 1 });
    await pass(5000);
    await refused;
    // The hidden window is gone again, the others are untouched, and no error box appeared.
    expect([errorBoxes(), openWindows()]).toEqual([[], before]);
  });

  test('the heartbeat of an acceleration starts once and ends only with a confirmed stop', async () => {
    const { say, pass } = await startSignedIn();
    const { AccHelperClient } = await import('./acceleration/client.ts');
    const stop = vi.spyOn(AccHelperClient.prototype, 'stop').mockResolvedValue({ ok: false, error: '忙' });
    const beats = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response());
    say('MainWindow', 'auth:sync-token', 'jwt');
    for (const id of ['first', 'second']) say('MainWindow', 'acc:set-session', id, 'token', 1);
    // The first session sends a beat at once. The second only replaces the session and must not
    // start another series next to it.
    expect(beats).toHaveBeenCalledTimes(1);
    // A refused stop means that the acceleration may still be running, so its heartbeat has to go
    // on.
    expect(await say('MainWindow', 'acc:stop')).toEqual({ ok: false, error: '忙' });
    // One more beat falls due in these 180 s. It carries the second session's id and the token
    // that was synchronized before.
    await pass(180_000);
    expect(beats.mock.lastCall?.[1]).toMatchObject({
      headers: { Authorization: 'Bearer jwt' },
      body: '{"session_id":"second"}',
    });
    stop.mockResolvedValue({ ok: true });
    await say('MainWindow', 'acc:stop');
    await pass(360_000);
    // The first beat and the one after 180 s. The 360 s since the confirmed stop have added none.
    expect(beats).toHaveBeenCalledTimes(2);
  });
});
