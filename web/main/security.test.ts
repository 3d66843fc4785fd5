import { describe, expect, test, vi } from 'vitest';
import { startDesktopProcess, startSignedIn, stopTime } from '../../tests/helpers/desktop-process.ts';

stopTime();

describe('IPC messages', () => {
  // The frame's address decides if there is one; the page's address counts only when the frame is
  // null. So the second case is refused although the page around the frame is our own.
  test.each([
    ['our frame', 'app://./discover', 'app://./discover', true],
    ['an outside frame in our page', 'https://outside.example/', 'app://./discover', false],
    ['our page while unloading', undefined, 'app://./discover', true],
    ['an outside page while unloading', undefined, 'https://outside.example/', false],
  ])('%s (%s in %s) is accepted: %s', async (_sender, frame, page, heard) => {
    const { ipcMain, windows } = await startSignedIn();
    const sender = windows.MainWindow?.webContents;
    await sender?.loadURL(page);
    // Emitted directly, since the test has to choose `senderFrame` itself. The page is loaded
    // first because its address is the fallback.
    ipcMain.emit('chat:open', { sender, senderFrame: frame ? { url: frame } : null });
    expect(windows.ChatWindow !== undefined).toBe(heard);
  });

  test('wrong arguments reach no handler', async () => {
    const { windows, say } = await startSignedIn();
    // A one-way message has no answer, so a refusal shows only in the window that doesn't open.
    say('MainWindow', 'chat:open-with-user', { id: 2 });
    expect(windows.ChatWindow).toBeUndefined();
    // Requests refuse in two ways: a channel without a failure value throws, while the
    // accelerator's channels below return theirs. The string '3' isn't accepted as a number, nor a
    // missing token.
    expect(() => say('MainWindow', 'download:file', { url: 7 })).toThrow('无效的参数');
    const failure = { code: -1, msg: '无效的参数' };
    expect([say('MainWindow', 'acc:get-nodes', '3'), say('MainWindow', 'acc:set-user')]).toEqual([failure, failure]);
  });

  test('null for an optional argument counts as missing', async () => {
    const { say } = await startSignedIn();
    const { AccHelperClient } = await import('./acceleration/client.ts');
    const getNodes = vi.spyOn(AccHelperClient.prototype, 'getNodes').mockResolvedValue({ code: 0 });
    const start = vi.spyOn(AccHelperClient.prototype, 'start').mockReturnValue();
    await say('MainWindow', 'acc:get-nodes', 3, null);
    say('MainWindow', 'acc:start', 3, null, null, null);
    // Null reaches the handlers as undefined, so the defaults apply: false for `getNodes` and 0
    // for the second argument of `start`.
    expect([getNodes.mock.lastCall, start.mock.lastCall]).toEqual([
      [3, false],
      [3, 0, undefined, undefined],
    ]);
  });

  test('only the main window starts programs and accelerates', async () => {
    // On another platform `launchGame` returns false by itself, and the refusal of the chat window
    // would prove nothing.
    const { say, pass, standin } = await startSignedIn({ isWindows: true });
    const { AccHelperClient } = await import('./acceleration/client.ts');
    const actions = ['init', 'setUser', 'getNodes', 'start', 'setSession', 'stop', 'dispose'] as const;
    const spies = actions.map((action) => vi.spyOn(AccHelperClient.prototype, action));
    // The chat window must exist to send the messages. It shows one of our own pages, so only the
    // window guard can refuse them.
    say('MainWindow', 'chat:open');
    await pass(0);
    const msg = '当前窗口不能执行此操作';
    for (const [channel, args, answer] of [
      ['game-scan:launch', ['steam://run/1'], false],
      ['acc:init', [], false],
      ['acc:set-user', ['token'], { code: -1, msg }],
      ['acc:get-nodes', [3], { code: -1, msg }],
      ['acc:get-status', [], 'idle'],
      ['acc:stop', [], { ok: false, error: msg }],
      ['acc:start', [3], undefined],
      ['acc:set-session', ['session', 'token', 3], undefined],
      ['acc:dispose', [], undefined],
    ] as const) {
      expect(await say('ChatWindow', channel, ...args), channel).toEqual(answer);
    }
    // The answers alone don't prove a refusal: undefined is also what a one-way message gives when
    // it is accepted.
    for (const spy of spies) expect(spy).not.toHaveBeenCalled();
    expect(standin.calls).not.toContainEqual(['shell.openExternal', 'steam://run/1']);
  });
});

test('the login window, which runs a downloaded script, captures neither sound nor screen', async () => {
  const { windows, say, session } = await startDesktopProcess();
  const capture = 'process-audio-capture';
  // The capture module loads asynchronously at start-up.
  const refusal = '当前窗口不能执行此操作';
  // Retries until the refusal comes from the guard, which shows that the module has registered its
  // handlers. Only then do the checks below mean anything.
  await vi.waitFor(() => expect(() => say('LoginWindow', `${capture}:is-capturing`)).toThrow(refusal), 15_000);
  for (const channel of [`${capture}:get-process-list`, `${capture}:start-capture`, 'screenShare:listSources']) {
    expect(() => say('LoginWindow', channel, 4101), channel).toThrow(refusal);
  }
  const page = windows.LoginWindow?.webContents;
  for (const permission of ['media', 'display-capture']) {
    expect(await session.defaultSession.ask(permission, 'app://./login', page)).toBe(false);
    expect(session.defaultSession.check(permission, 'app://./login', page)).toBe(false);
  }
});

describe('window security', () => {
  test('the login page stays in the login window', async () => {
    const { windows, say, pass } = await startDesktopProcess();
    say('LoginWindow', 'app:open-in-main', '/login?redirect=%2Fcdk');
    expect(windows.MainWindow).toBeUndefined();

    // Signing in opens the main window and closes the login window. When the main window then asks
    // for the login page, it is signed out: a new login window appears and the main window is
    // destroyed.
    say('LoginWindow', 'auth:already-logged-in');
    say('MainWindow', 'auth:show-window');
    await pass(3000);
    expect([windows.MainWindow, windows.LoginWindow?.isVisible()]).toEqual([undefined, true]);
  });

  test('every window is isolated and sandboxed, and only our own pages get the bridge', async () => {
    const { windows, say } = await startDesktopProcess({ isWindows: true });
    // Taken before signing in, because closed windows are removed from `windows` and the splash
    // and login windows would be missed.
    const seen = new Map(Object.entries(windows));
    say('LoginWindow', 'auth:already-logged-in');
    say('MainWindow', 'chat:open');
    say('MainWindow', 'notification:friend-request');
    say('MainWindow', 'voice-overlay:set-enabled', true);
    say('MainWindow', 'web-activity:open', 'https://outside.example/');
    for (const [kind, window] of Object.entries(windows)) seen.set(kind, window);
    // `WindowKind` has eight members, so each kind has been opened and is checked below.
    expect(seen.size).toBe(8);
    for (const [kind, { options }] of seen) {
      const { preload, ...preferences } = options.webPreferences ?? {};
      expect(preferences, kind).toMatchObject({ nodeIntegration: false, contextIsolation: true, sandbox: true });
      // The splash and the web activity window get no preload script, and thus no bridge; the
      // latter shows outside pages.
      expect(preload === undefined, kind).toBe(kind === 'StartupSplash' || kind === 'WebActivityWindow');
    }
  });

  // Both the permission and the address must fit: 'media' is refused to an outside page, and our
  // own page is refused 'clipboard-read'.
  test.each([
    ['media', 'app://./channels/1', true],
    ['clipboard-sanitized-write', 'app://.', true],
    ['openExternal', 'app://./discover', false],
    ['clipboard-read', 'app://./discover', false],
    ['media', 'https://outside.example/', false],
  ])('the permission %s is granted to %s: %s', async (permission, frame, granted) => {
    const { defaultSession } = (await startSignedIn()).session;
    // Electron asks in two ways, an asynchronous request and a synchronous check, and both must
    // give the same result.
    expect([await defaultSession.ask(permission, frame), defaultSession.check(permission, frame)]).toEqual([
      granted,
      granted,
    ]);
  });
});
