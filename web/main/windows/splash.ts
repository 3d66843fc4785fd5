// The start-up splash, and the windows that appear behind it.
import { readFileSync } from 'node:fs';
import { BrowserWindow } from 'electron';
import { builtFile, keepWindow, shell } from '../shell.ts';
import { sleep } from '../sleep.ts';
import { WINDOW_ICON } from './page-window.ts';
import { showWindow } from './show.ts';
import { buildSplashHtml } from './splash-page.ts';

const LEAST_MS = 2200;
const FADE_MS = 260;

/** Settles when the page has loaded or failed. */
let loaded = Promise.resolve();
let shownAt = 0;
let leaving: Promise<void> | undefined;

function readWordmark(): string | undefined {
  try {
    return readFileSync(builtFile('images', 'logo-text.svg'), 'utf8');
  } catch (error) {
    console.warn('[startup-splash] 品牌字标读取失败，使用文字兜底:', error);
    return undefined;
  }
}

export function createSplash(): void {
  const splash = new BrowserWindow({
    width: 800,
    height: 450,
    center: true,
    frame: false,
    transparent: true,
    backgroundColor: '#00000000',
    resizable: false,
    minimizable: false,
    maximizable: false,
    fullscreenable: false,
    show: false,
    icon: WINDOW_ICON,
    webPreferences: { nodeIntegration: false, contextIsolation: true, sandbox: true },
  });
  keepWindow('StartupSplash', splash);
  const page = `data:text/html;charset=utf-8,${encodeURIComponent(buildSplashHtml(readWordmark()))}`;
  loaded = splash.loadURL(page).then(
    () => {
      shownAt = Date.now();
      if (!splash.isDestroyed()) splash.show();
    },
    (error) => {
      console.error('[startup-splash] 启动页加载失败:', error);
      if (!splash.isDestroyed()) splash.destroy();
    },
  );
}

/** Shows the window once the splash has been up long enough and has faded; at once when there is none. */
export async function revealAfterSplash(window: BrowserWindow): Promise<void> {
  if (shell.windows.StartupSplash) {
    // Shared: every window revealed during the fade is shown too, since the first may be closed by then.
    leaving ??= leave(shell.windows.StartupSplash);
    await leaving;
  }
  showWindow(window);
}

async function leave(splash: BrowserWindow): Promise<void> {
  await loaded;
  await sleep(Math.max(0, shownAt + LEAST_MS - Date.now()));
  if (splash.isDestroyed()) return;
  splash.webContents.executeJavaScript('document.body.classList.add("is-leaving")').catch(() => {});
  await sleep(FADE_MS);
  if (!splash.isDestroyed()) splash.destroy();
}
