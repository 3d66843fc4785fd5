import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { afterAll, afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import {
  updateClient as client,
  startDesktopProcess,
  startSignedIn,
  TOKENS,
} from '../../../tests/helpers/desktop-process.ts';

const folder = mkdtempSync(join(tmpdir(), 'updater-'));
const installer = join(folder, 'Zovo Setup.exe');
const path = process.env.PATH;

/** Mocks PowerShell with a shell script. */
function answerElevation(script: string): void {
  writeFileSync(join(folder, 'powershell.exe'), `#!/bin/sh\n${script}\n`, { mode: 0o755 });
}

/** Mocks cmd.exe. It starts its command only if the script is passed through the environment. */
writeFileSync(
  join(folder, 'cmd.exe'),
  `#!/bin/sh\n[ "$1 $2" = '/d /c' ] && [ -n "$ZOVO_WATCHER_SCRIPT" ] && shift 2 && exec "$@"\n`,
  { mode: 0o755 },
);
/** The system tools are mocked by shell scripts, which need Linux. */
const withPlayedTools = test.skipIf(process.platform === 'win32');

const eventually = (check: () => void) => vi.waitFor(check, { timeout: 15_000 });

/** Starts signed in, and announces a new version. */
async function startUpdating(options?: { isWindows: boolean }) {
  const desktop = await startSignedIn(options);
  await eventually(() => expect(client.checkForUpdates).toHaveBeenCalled());
  client.emit('update-available', { version: '2.0.0' });
  await desktop.pass(0);
  const { UpdaterWindow: updater, MainWindow: main } = desktop.windows;
  expect([updater?.isVisible(), main?.isVisible()]).toEqual([true, false]);
  return { ...desktop, told: () => desktop.windows.UpdaterWindow?.webContents.sent.at(-1) };
}

beforeEach(() => {
  vi.useFakeTimers();
  client.checkForUpdates.mockClear();
  client.quitAndInstall.mockClear();
  client.autoInstallOnAppQuit = true;
  for (const level of ['log', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  writeFileSync(installer, '');
  process.env.PATH = [folder, path].join(delimiter);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  process.env.PATH = path;
});
afterAll(() => rmSync(folder, { recursive: true }));

describe('updater', () => {
  withPlayedTools('a declined update stays available, and concurrent presses share one attempt', async () => {
    const { app, windows, say, pass, told } = await startUpdating({ isWindows: true });
    answerElevation('echo 已取消 >&2; exit 1');
    client.emit('update-downloaded', { version: '2.0.0', downloadedFile: installer });
    const message = '自动安装未完成，请关闭更新窗口后在主界面点击“更新”重试';
    await eventually(() => expect(told()).toEqual(['update:error', { message }]));
    expect(client.autoInstallOnAppQuit).toBe(true);
    windows.UpdaterWindow?.close();
    expect(windows.MainWindow?.isVisible()).toBe(true);

    say('MainWindow', 'auth:logout');
    await pass(3000);
    say('LoginWindow', 'auth:login-success', TOKENS);
    say('MainWindow', 'startup:ready');
    expect(windows.MainWindow?.webContents.sent.at(-1)).toEqual(['update:downloaded', { version: '2.0.0' }]);

    answerElevation(`echo "$ZOVO_INSTALLER_EXE $ZOVO_INSTALLER_ARGS_JSON" >> "${folder}/starts"
    echo ZOVO_INSTALLER_STARTED`);
    const presses = [say('MainWindow', 'update:install'), say('MainWindow', 'update:install')];
    expect(await Promise.all(presses)).toEqual([true, true]);
    expect(await app.exited).toBe(0);
    expect(readFileSync(join(folder, 'starts'), 'utf8')).toBe(`${installer} ["/S","--force-run"]\n`);
    expect([client.autoInstallOnAppQuit, client.quitAndInstall.mock.calls]).toEqual([false, []]);
  });

  withPlayedTools('quitting during the UAC prompt starts the installer only once', async () => {
    const { app, say, pass } = await startUpdating({ isWindows: true });
    answerElevation(`touch "${folder}/asking"; exec sleep 2`);
    client.emit('update-downloaded', { version: '2.0.0', downloadedFile: installer });
    await eventually(() => expect(existsSync(join(folder, 'asking'))).toBe(true));
    say('MainWindow', 'window:quit');
    await pass(3000);
    expect(await app.exited).toBe(0);
    expect([client.autoInstallOnAppQuit, client.quitAndInstall.mock.calls]).toEqual([false, []]);
  });

  test('a finished download installs automatically, whether or not its window is still open', async () => {
    const { windows, say, pass } = await startUpdating();
    windows.UpdaterWindow?.close();
    expect(windows.MainWindow?.isVisible()).toBe(true);
    client.quitAndInstall.mockImplementationOnce(() => client.emit('error', new Error('没有安装包')));
    client.emit('update-downloaded', { version: '2.0.0', downloadedFile: installer });
    await pass(0);
    expect(client.quitAndInstall).toHaveBeenCalledOnce();
    expect(windows.MainWindow?.webContents.sent.at(-1)?.[0]).toBe('update:error');

    // The button is still shown, and starts a new update check.
    client.checkForUpdates.mockClear();
    expect(await say('MainWindow', 'update:install')).toBe(false);
    await eventually(() => expect(client.checkForUpdates).toHaveBeenCalledOnce());
    windows.MainWindow?.close();
    expect(windows.MainWindow?.webContents.sent.at(-1)).toEqual(['window:close-requested']);
  });

  test('nothing is installed while acceleration cannot be stopped', async () => {
    const { pass, told } = await startUpdating();
    const { AccHelperClient } = await import('../acceleration/client.ts');
    vi.spyOn(AccHelperClient.prototype, 'refreshRuntimeStatus').mockReturnValue(new Promise(() => {}));
    client.emit('update-downloaded', { version: '2.0.0', downloadedFile: installer });
    await pass(4900);
    expect(told()?.[0]).toBe('update:downloaded');
    await pass(200);
    expect(told()?.[0]).toBe('update:error');
    expect(client.quitAndInstall).not.toHaveBeenCalled();
  });

  test('a start without an update shows no window early', async () => {
    const { windows, pass } = await startDesktopProcess();
    await eventually(() => expect(client.checkForUpdates).toHaveBeenCalled());
    client.emit('update-not-available', { version: '1.0.0' });
    await pass(0);
    expect([windows.LoginWindow?.isVisible(), windows.UpdaterWindow?.isVisible()]).toEqual([false, false]);
  });

  test('a download that ends during a quit is not installed by force', async () => {
    const { app, say, pass } = await startUpdating();
    say('MainWindow', 'window:quit');
    client.emit('update-downloaded', { version: '2.0.0', downloadedFile: installer });
    await pass(3000);
    expect(await app.exited).toBe(0);
    expect(client.quitAndInstall).not.toHaveBeenCalled();
  });

  test('a second start and the tray bring a minimised updater back', async () => {
    const { app, windows, Tray } = await startUpdating();
    const [tray] = Tray.all;
    for (const wake of [
      () => app.emit('second-instance', {}, ['zovo']),
      () => app.emit('second-instance', {}, ['zovo', 'zovo://home']),
      () => tray?.emit('click'),
      () => tray?.menu?.choose('显示主窗口'),
    ]) {
      windows.UpdaterWindow?.minimize();
      wake();
      expect([windows.UpdaterWindow?.isFocused(), windows.MainWindow?.isVisible()]).toEqual([true, false]);
    }
  });
});
