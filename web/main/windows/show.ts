// The one place that shows windows: an update under way keeps the main and the login window hidden.
import type { BrowserWindow } from 'electron';
import { shell } from '../shell.ts';

const SHOW_FALLBACK_MS = 3000;

/** Brings the window to the front; false when it is gone or an update holds it back. */
export function showWindow(window: BrowserWindow): boolean {
  if (window.isDestroyed()) return false;
  if (shell.updating && (window === shell.windows.MainWindow || window === shell.windows.LoginWindow)) {
    if (window.isVisible()) window.hide();
    return false;
  }
  if (window.isMinimized()) window.restore();
  if (!window.isVisible()) window.show();
  window.focus();
  return true;
}

export function wakeWindow(window: BrowserWindow, reason: string): void {
  if (showWindow(window)) console.log(`[main] 唤醒窗口: ${reason}`);
}

/** Shows the window once its page has painted, or after the fallback time at the latest. */
export function showWhenReady(window: BrowserWindow, fallback = SHOW_FALLBACK_MS): void {
  const timer = setTimeout(() => {
    if (!window.isVisible()) showWindow(window);
  }, fallback);
  window.once('ready-to-show', () => {
    clearTimeout(timer);
    showWindow(window);
  });
  window.once('closed', () => clearTimeout(timer));
}

/** The updater window during an update, when it is shown instead of any other window. */
export const updaterInFront = (): BrowserWindow | undefined =>
  shell.updating ? shell.windows.UpdaterWindow : undefined;

/** During an update only the updater window is shown. */
export function setUpdateWindowMode(on: boolean): void {
  if (on === shell.updating) return;
  shell.updating = on;
  const { MainWindow: main, LoginWindow: login } = shell.windows;
  if (on) {
    for (const window of [main, login]) if (window?.isVisible()) window.hide();
    return;
  }
  const window = main ?? login;
  if (window && !window.webContents.isLoading()) wakeWindow(window, 'update-window-closed');
}
