/*
 * Creates the main window and decides when it is first seen. Behind a splash, the reveal waits for
 * the first paint and for the page's READY message, or for a time limit; otherwise `showWhenReady`
 * handles it. Later events of the window are passed on to its page and to `lifecycle`.
 */
import type { BrowserWindow } from 'electron';
import { IpcChannels } from '../../../bridge/channels.ts';
import type { ResumeReason } from '../../../bridge/payloads.ts';
import { listen, MAIN_ONLY, sendTo } from '../ipc.ts';
import { keepWindow, lifecycle, shell } from '../shell.ts';
import { getSystemSettings } from '../system/system-settings.ts';
import { loadPage } from './page-window.ts';
import { createPersistentWindow } from './persistent-window.ts';
import { showWhenReady } from './show.ts';
import { revealAfterSplash } from './splash.ts';

const PRELOAD_LIMIT_MS = 12_000;

/** Resolves the wait for the newest main window's page. */
let pageStarted = () => {};

export function registerStartup(): void {
  // Looks up `pageStarted` at call time, so this one listener serves a main window created later
  // too.
  const started = () => {
    pageStarted();
    lifecycle.emit('main-started');
  };
  listen(IpcChannels.startup.READY, started, MAIN_ONLY);
}

export function notifyAppResumed(reason: ResumeReason): void {
  sendTo(shell.windows.MainWindow, IpcChannels.app.RESUMED, reason);
}

export function createMainWindow(route: string): void {
  const window = keepWindow(
    'MainWindow',
    createPersistentWindow('main', { width: 1240, height: 925, minWidth: 1240, minHeight: 720, fixedWidth: 1240 }),
  );
  // Comes before `loadPage`: the wait runs synchronously up to its first `await`, so its listeners
  // are in place before the page can paint or report.
  if (shell.windows.StartupSplash) void mainWindowRevealWait(window);
  else showWhenReady(window);

  window.on('focus', () => {
    notifyAppResumed('window-focus');
    lifecycle.emit('main-focused');
  });
  window.on('show', () => notifyAppResumed('window-show'));
  window.on('restore', () => notifyAppResumed('window-restore'));
  window.on('close', (event) => {
    if (shell.allowClose) return;
    // Electron would otherwise destroy the window. Hidden, it keeps its page, and the next show
    // sends 'window-show'.
    event.preventDefault();
    if (getSystemSettings().minimizeToTray) window.hide();
    else sendTo(window, IpcChannels.window.CLOSE_REQUESTED);
  });
  window.once('closed', () => lifecycle.emit('main-closed'));
  loadPage(window, route).catch((error) => console.error('[main] 主窗口加载失败:', error));
  lifecycle.emit('front-window');
}

/** Behind the splash, waits until the window has painted and its page has fetched the first screen's data. */
async function mainWindowRevealWait(window: BrowserWindow): Promise<void> {
  const drawn = new Promise<unknown>((resolve) => window.once('ready-to-show', () => resolve(undefined)));
  const started = new Promise<void>((resolve) => {
    pageStarted = resolve;
  });
  let limit: NodeJS.Timeout | undefined;
  const late = new Promise<void>((resolve) => {
    limit = setTimeout(() => {
      console.warn('[main] 主窗口启动预加载超时，使用页面自身加载结果继续显示');
      resolve();
    }, PRELOAD_LIMIT_MS);
  });
  // Otherwise the timer of a window closed early would still log the timeout and go on to the
  // reveal.
  window.once('closed', () => clearTimeout(limit));
  await Promise.race([Promise.all([drawn, started]), late]);
  clearTimeout(limit);
  await revealAfterSplash(window);
}
