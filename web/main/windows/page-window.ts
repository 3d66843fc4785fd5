// Windows that show our own pages.
import { BrowserWindow, type BrowserWindowConstructorOptions, shell as system } from 'electron';
import { builtFile, lifecycle } from '../shell.ts';
import { appPageUrl } from './routes.ts';

/** The icon of every window and of the tray. */
export const WINDOW_ICON = builtFile('images', process.platform === 'win32' ? 'win-logo.png' : 'logo.png');

const secureWebPreferences = () => ({
  preload: builtFile('preload.cjs'),
  nodeIntegration: false,
  contextIsolation: true,
  sandbox: true,
});

export function createPageWindow(options: BrowserWindowConstructorOptions): BrowserWindow {
  const window = new BrowserWindow({
    frame: false,
    show: false,
    icon: WINDOW_ICON,
    backgroundColor: options.transparent ? '#00000000' : '#101113',
    ...options,
    webPreferences: { ...options.webPreferences, ...secureWebPreferences() },
  });
  keepToOwnPages(window);
  return window;
}

/** Rejects if the page can't be loaded, but not if its window is closed first. */
export const loadPage = (window: BrowserWindow, route: string): Promise<void> =>
  window.loadURL(appPageUrl(route)).catch((error) => {
    if (!window.isDestroyed()) throw error;
  });

/** Blocks external pages, which would get the bridge, and with it the tokens and the means to start programs. */
function keepToOwnPages({ webContents }: BrowserWindow): void {
  webContents.setWindowOpenHandler(({ url }) => {
    openOutside(url);
    return { action: 'deny' };
  });
  const stay = (event: Electron.Event<{ url: string; isMainFrame: boolean }>) => {
    if (!event.isMainFrame || event.url.startsWith(appPageUrl(''))) return;
    event.preventDefault();
    openOutside(event.url);
  };
  webContents.on('will-navigate', stay);
  webContents.on('will-redirect', stay);
}

function openOutside(url: string): void {
  if (url.startsWith('zovo://')) lifecycle.emit('deep-link', url);
  else if (/^(https?|mailto):/i.test(url)) {
    system.openExternal(url).catch((error) => console.error('[main] 外部链接打开失败:', error));
  }
}
