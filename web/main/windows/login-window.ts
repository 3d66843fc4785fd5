import { app } from 'electron';
import { keepWindow, lifecycle, shell } from '../shell.ts';
import { createPageWindow, loadPage } from './page-window.ts';
import { revealAfterSplash } from './splash.ts';

/** The timeout for the login page to report whether a user is signed in. */
const CHECK_LIMIT_MS = 8000;

/** Hidden: at start its page decides whether it is ever shown. */
export function createLoginWindow(): Electron.BrowserWindow {
  const window = keepWindow(
    'LoginWindow',
    createPageWindow({ width: 880, height: 600, resizable: false, maximizable: false, minimizable: true }),
  );
  let late: NodeJS.Timeout | undefined;
  if (shell.windows.StartupSplash) {
    late = setTimeout(() => {
      if (!shell.windows.StartupSplash) return;
      console.warn('[main] 登录状态检查超时，显示登录窗口');
      void revealAfterSplash(window);
    }, CHECK_LIMIT_MS);
  }
  window.once('closed', () => {
    clearTimeout(late);
    if (!shell.windows.MainWindow) app.quit();
  });
  loadPage(window, 'login').catch((error) => console.error('[main] 登录窗口加载失败:', error));
  lifecycle.emit('front-window');
  return window;
}
