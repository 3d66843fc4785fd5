// A window over the main one that shows an activity's web page inside the client.
import { BrowserWindow, type Rectangle, screen, session, type WebContents } from 'electron';
import { IpcChannels } from '../../../bridge/channels.ts';
import { listen } from '../ipc.ts';
import { keepWindow, lifecycle, shell } from '../shell.ts';
import { isWebAddress } from '../system/external-links.ts';
import { WINDOW_ICON } from './page-window.ts';
import { showWhenReady, wakeWindow } from './show.ts';

/** In memory, and separate from the session of our own pages. */
const PARTITION = 'web-activity';
const CLOSE_ADDRESS = 'zovo-activity://close';
const CLOSE_STYLE = `
  #zovo-activity-close {
    all: initial; position: fixed; top: 24px; right: 24px; z-index: 2147483647; box-sizing: border-box;
    width: 44px; height: 44px; border: 1px solid rgb(255 255 255 / .18); border-radius: 10px;
    background: rgb(16 17 19 / .72); cursor: pointer;
  }
  #zovo-activity-close:hover { background: rgb(47 49 55 / .92); border-color: rgb(255 255 255 / .4); }
  #zovo-activity-close::before, #zovo-activity-close::after {
    content: ''; position: absolute; top: 20px; left: 11px; width: 20px; height: 2px; border-radius: 1px; background: #fff;
  }
  #zovo-activity-close::before { transform: rotate(45deg); }
  #zovo-activity-close::after { transform: rotate(-45deg); }`;
const CLOSE_BUTTON = `(function addButton() {
  if (!document.documentElement) return void setTimeout(addButton, 50);
  document.getElementById('zovo-activity-close')?.remove();
  const button = Object.assign(document.createElement('button'), { id: 'zovo-activity-close', type: 'button' });
  button.setAttribute('aria-label', 'Close');
  button.onclick = () => { location.href = '${CLOSE_ADDRESS}'; };
  document.documentElement.append(button);
})()`;
/** Shown until the site responds, and after it fails: without a page there would be no close button. */
const EMPTY_PAGE = `data:text/html,${encodeURIComponent(
  `<style>html { background: #101113 } ${CLOSE_STYLE}</style><body><script>${CLOSE_BUTTON}</script>`,
)}`;
/** The error code of a load that another one has replaced. */
const ABORTED = -3;

/**
 * The window is frameless. The button's CSS is injected from outside, since the page's CSP may forbid inline styles.
 */
async function addCloseButton(page: WebContents): Promise<void> {
  try {
    await page.insertCSS(CLOSE_STYLE);
    await page.mainFrame.executeJavaScript(CLOSE_BUTTON);
  } catch (error) {
    console.error('[WebActivity] 关闭按钮注入失败:', error);
  }
}

const PARENT_CHANGES = [
  'resize',
  'move',
  'maximize',
  'unmaximize',
  'restore',
  'closed',
  'enter-full-screen',
  'leave-full-screen',
  'enter-html-full-screen',
  'leave-html-full-screen',
];

let unfollowParentWindow = () => {};

/** Keeps the activity's window exactly over its parent, and closes it with it. */
function followParentWindow(parent: BrowserWindow): void {
  unfollowParentWindow();
  const sync = () => {
    const webActivity = shell.windows.WebActivityWindow;
    if (parent.isDestroyed()) webActivity?.close();
    else {
      if (webActivity?.isMaximized()) webActivity.unmaximize();
      webActivity?.setBounds(parent.getBounds());
    }
  };
  for (const change of PARENT_CHANGES) parent.on(change as 'resize', sync);
  unfollowParentWindow = () => {
    for (const change of PARENT_CHANGES) parent.off(change as 'resize', sync);
  };
  sync();
}

function createWebActivityWindow(bounds: Rectangle, parent?: BrowserWindow): BrowserWindow {
  const window = new BrowserWindow({
    ...bounds,
    parent,
    frame: false,
    resizable: false,
    skipTaskbar: true,
    show: false,
    title: 'ZOVO 活动',
    icon: WINDOW_ICON,
    backgroundColor: '#101113',
    webPreferences: { partition: PARTITION, nodeIntegration: false, contextIsolation: true, sandbox: true },
  });
  keepWindow('WebActivityWindow', window);
  window.removeMenu();
  window.once('closed', () => unfollowParentWindow());

  const { webContents } = window;
  webContents.session.setPermissionRequestHandler((_page, _permission, answer) => answer(false));
  webContents.session.setPermissionCheckHandler(() => false);
  webContents.setWindowOpenHandler(({ url }) => {
    if (isWebAddress(url)) load(window, url, '[WebActivity] 新页面加载失败:');
    return { action: 'deny' };
  });
  const guard = (event: Electron.Event<{ url: string; isMainFrame: boolean }>) => {
    if (!event.isMainFrame || isWebAddress(event.url)) return;
    event.preventDefault();
    if (event.url.startsWith(CLOSE_ADDRESS)) window.close();
  };
  // The page must not block closing, which would also keep the application from quitting.
  webContents.on('will-prevent-unload', (event) => event.preventDefault());
  webContents.on('will-navigate', guard);
  webContents.on('will-redirect', guard);
  // Add it early, since a page may load slowly, and again later, since its scripts may replace the DOM.
  for (const stage of ['did-navigate', 'dom-ready', 'did-finish-load']) {
    webContents.on(stage as 'dom-ready', () => {
      if (isWebAddress(webContents.getURL())) void addCloseButton(webContents);
    });
  }
  webContents.on('did-fail-load', (_event, code, _description, url, isMainFrame) => {
    if (isMainFrame && code !== ABORTED && isWebAddress(url)) showEmptyPage(window);
  });
  // A hung page's close button doesn't work, and the window covers the main one.
  window.on('unresponsive', () => window.destroy());
  showEmptyPage(window);
  return window;
}

let emptyPageShown = Promise.resolve();

function showEmptyPage(window: BrowserWindow): void {
  if (!window.isDestroyed()) emptyPageShown = window.loadURL(EMPTY_PAGE).catch(() => {});
}

function load(window: BrowserWindow, address: string, failure = '[WebActivity] 活动页面加载失败:'): void {
  emptyPageShown
    .then(() => (window.isDestroyed() ? undefined : window.loadURL(address)))
    .catch((error) => console.error(failure, error));
}

function openWebActivityWindow(given: unknown, sender: WebContents): void {
  const address = typeof given === 'string' ? given.trim() : '';
  if (!isWebAddress(address)) {
    console.warn('[WebActivity] 拒绝打开无效活动链接:', given);
    return;
  }
  const parent = shell.windows.MainWindow ?? BrowserWindow.fromWebContents(sender) ?? undefined;
  const open = shell.windows.WebActivityWindow;
  const window = open ?? createWebActivityWindow(parent?.getBounds() ?? screen.getPrimaryDisplay().workArea, parent);
  if (parent) followParentWindow(parent);
  load(window, address);
  if (open) wakeWindow(window, 'web-activity:reuse');
  else showWhenReady(window);
}

export function registerWebActivity(): void {
  listen(IpcChannels.webActivity.OPEN, ({ sender }, address) => openWebActivityWindow(address, sender));
  // The next user must not be signed in to the sites as the last one.
  lifecycle.on('main-closed', () => {
    const cleared = session.fromPartition(PARTITION).clearStorageData();
    cleared.catch((error) => console.error('[WebActivity] 活动页面数据清理失败:', error));
  });
}
