// Runs the desktop process alone, to test its logic: windows load at once and render nothing, the test sends the pages'
// IPC messages, and timers are fake.
import { EventEmitter } from 'node:events';
import { afterEach, beforeEach, expect, onTestFinished, vi } from 'vitest';
import type { BrowserWindow } from '../../standins/electron/electron.ts';
import type { WindowKind } from '../../web/main/shell.ts';

export const TOKENS = { access_token: 'a', refresh_token: 'r', auto_login: false };

/** Call at the top of a test file: installs fake timers, advanced by `pass`, and silences the process's log. */
export function stopTime(): void {
  beforeEach(() => {
    vi.useFakeTimers();
    for (const level of ['log', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });
}

/** A fake update client: tests emit the events that the real one would. */
export const updateClient = Object.assign(new EventEmitter(), {
  autoInstallOnAppQuit: true,
  checkForUpdates: vi.fn(async () => null),
  quitAndInstall: vi.fn(),
});

/** Starts a fresh desktop process with reset modules; import the modules that a test needs after this call. */
export async function startDesktopProcess({ isWindows = false, userData = '' } = {}) {
  vi.resetModules();
  vi.doMock('electron-updater', () => ({ default: { autoUpdater: updateClient } }));
  updateClient.removeAllListeners();
  const electron = await import('../../standins/electron/electron.ts');
  Object.assign(electron.standin.settings, { pages: false, userData });
  onTestFinished(electron.standin.close);
  const { startDesktopShell } = await import('../../web/main/desktop.ts');
  const { shell } = await import('../../web/main/shell.ts');
  // On Windows the real tools would change this computer.
  startDesktopShell({ isWindows, isMac: false, runTool: () => Promise.reject(new Error('No such tool')) });
  await vi.advanceTimersByTimeAsync(0);
  const windows = shell.windows as unknown as Partial<Record<WindowKind, BrowserWindow>>;
  return {
    ...electron,
    windows,
    /** Sends an IPC message or request from a window's page. */
    say: (kind: WindowKind, channel: string, ...args: unknown[]) => windows[kind]?.webContents.hear(channel, ...args),
    pass: (ms: number) => vi.advanceTimersByTimeAsync(ms),
    errorBoxes: () =>
      electron.standin.calls.filter(([name]) => name === 'dialog.showErrorBox').map(([, title]) => title),
  };
}
type DesktopProcess = Awaited<ReturnType<typeof startDesktopProcess>>;

/** Starts the process and signs in: the splash is gone and the main window is in front. */
export async function startSignedIn(options?: Parameters<typeof startDesktopProcess>[0]): Promise<DesktopProcess> {
  const desktop = await startDesktopProcess(options);
  desktop.say('LoginWindow', 'auth:login-success', TOKENS);
  desktop.say('MainWindow', 'startup:ready');
  await desktop.pass(3000);
  expect(desktop.windows.MainWindow?.isVisible()).toBe(true);
  return desktop;
}

/** For tests of a single module: opens a loaded main window to send IPC messages from. */
export async function openMainWindow(): Promise<BrowserWindow> {
  const electron = await import('../../standins/electron/electron.ts');
  const { keepWindow } = await import('../../web/main/shell.ts');
  electron.standin.settings.pages = false;
  const window = new electron.BrowserWindow();
  keepWindow('MainWindow', window as unknown as Electron.BrowserWindow);
  await window.loadURL('app://./discover');
  return window;
}
