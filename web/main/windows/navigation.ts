// Handles deep links, from other programs and from our own pages.
import { app } from 'electron';
import { IpcChannels } from '../../../bridge/channels.ts';
import { SMALL_WINDOW_ROUTES } from '../../../bridge/window-routes.ts';
import { listen, sendTo } from '../ipc.ts';
import { lifecycle, shell } from '../shell.ts';
import { openChatWindow } from './chat-window.ts';
import { createLoginWindow } from './login-window.ts';
import { createMainWindow } from './main-window.ts';
import { normalizeAppRoute, packagedRoute, resolveRoute } from './routes.ts';
import { updaterInFront, wakeWindow } from './show.ts';

/** Navigates the main window, creating it if needed. Chat links open the chat window. */
export function navigateMainWindow(link: string, reason: string): void {
  const route = normalizeAppRoute(link);
  const page = route === undefined ? undefined : resolveRoute(route);
  if (!route || (page && SMALL_WINDOW_ROUTES.includes(page.path))) {
    console.warn(`[main] 忽略无效应用内跳转: ${reason}`, link);
    return;
  }
  if (page?.path === '/chat') {
    openChatWindow(page.query.get('userId') ?? undefined);
    return;
  }
  const main = shell.windows.MainWindow;
  if (!main) {
    // Loaded at "/login", the main window would get the login window's content policy.
    if (page?.path === '/login') return;
    const packaged = packagedRoute(route);
    if (packaged !== route) console.info(`[main] 页面路由: ${route} -> ${packaged}`);
    createMainWindow(packaged);
    return;
  }
  console.log(`[main] 主窗口应用内导航: ${reason} -> ${route}`);
  const navigate = () => sendTo(main, IpcChannels.app.NAVIGATE, route);
  if (main.webContents.isLoading()) main.webContents.once('did-finish-load', navigate);
  else navigate();
  wakeWindow(main, reason);
}

/** Deep links open nothing before sign-in. */
function handleDeepLink(link: string): void {
  const route = normalizeAppRoute(link);
  if (route && shell.windows.MainWindow) navigateMainWindow(route, `deep-link:${route}`);
}

export function registerNavigation(): void {
  listen(IpcChannels.app.OPEN_IN_MAIN, (_event, link) => navigateMainWindow(link, 'app:open-in-main'));
  lifecycle.on('deep-link', handleDeepLink);
}

/** Handles system activation events and second instances. */
export function registerActivation(): void {
  app.on('open-url', (event, link) => {
    event.preventDefault();
    if (link.startsWith('zovo://')) handleDeepLink(link);
  });
  // While the splash is up, focus that: the right window appears by itself once it is known.
  const frontWindow = () =>
    updaterInFront() ?? shell.windows.StartupSplash ?? shell.windows.MainWindow ?? shell.windows.LoginWindow;
  app.on('second-instance', (_event, commandLine) => {
    const link = commandLine.find((argument) => argument.startsWith('zovo://'));
    const window = frontWindow();
    if (link) handleDeepLink(link);
    if (link && !updaterInFront()) return;
    if (window) wakeWindow(window, 'second-instance');
    else console.warn('[main] 无可唤醒窗口: second-instance');
  });
  app.on('activate', () => {
    const window = frontWindow();
    if (window) wakeWindow(window, 'activate');
    else createLoginWindow();
  });
}
