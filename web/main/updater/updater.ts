// Checks for a new version at every start, downloads it and installs it. Meanwhile only the updater window is shown.
import { app, type BrowserWindow } from 'electron';
import type { AppUpdater } from 'electron-updater';
import { type Event, IpcChannels } from '../../../bridge/channels.ts';
import type { UpdateInfo, UpdateState } from '../../../bridge/payloads.ts';
import { answer, listen, sendTo } from '../ipc.ts';
import { keepWindow, lifecycle, shell } from '../shell.ts';
import { createPageWindow, loadPage } from '../windows/page-window.ts';
import { setUpdateWindowMode, showWindow } from '../windows/show.ts';
import { runElevatedInstall } from './install.ts';
import { appendUpdaterLog } from './updater-log.ts';

const { update } = IpcChannels;
const COMPLETE = { percent: 100, bytesPerSecond: 0, transferred: 0, total: 0 };

let state: UpdateState | null = null;
/** The version that waits to be installed, and its installer. */
let downloaded: { version: string; installer?: string } | undefined;
/** A download was announced to the pages, which keep offering it even after an error has cleared `downloaded`. */
let offered = false;
let started: Promise<AppUpdater> | undefined;
let installing: Promise<boolean> | undefined;

/** electron-updater is large, so it is loaded only after the first page. */
function updateClient(): Promise<AppUpdater> {
  started ??= import('electron-updater').then(({ default: { autoUpdater } }) => {
    appendUpdaterLog(`initUpdater start packaged=${app.isPackaged} version=${app.getVersion()}`);
    autoUpdater.logger = null;
    followClient(autoUpdater);
    return autoUpdater;
  });
  return started;
}

async function checkForUpdates(): Promise<void> {
  const client = await updateClient();
  const result = await client.checkForUpdates();
  // Failures are reported by the error event.
  result?.downloadPromise?.catch(() => {});
}

const checkAgain = () => void checkForUpdates().catch(() => {});

async function checkAtStart(): Promise<void> {
  try {
    await updateClient();
    appendUpdaterLog('启动后检查更新');
    await checkForUpdates();
  } catch (error) {
    appendUpdaterLog(`checkForUpdates rejected: ${(error as Error).message}`);
  }
}

/** Sends to the updater window, and to the user's other front window. */
function sendUpdateEvent<Payload>(
  event: Event<Payload>,
  ...payload: [Payload] extends [undefined] ? [] : [payload: Payload]
): void {
  sendTo(shell.windows.MainWindow ?? shell.windows.LoginWindow, event, ...payload);
  sendTo(shell.windows.UpdaterWindow, event, ...payload);
}

/** The new version as it was announced. */
const announced = (version = ''): UpdateInfo =>
  state && 'info' in state ? state.info : { version, currentVersion: app.getVersion() };

function fail(message: string): void {
  state = { status: 'error', message };
  sendUpdateEvent(update.ERROR, { message });
}

function followClient(client: AppUpdater): void {
  client.on('checking-for-update', () => {
    appendUpdaterLog('event: checking-for-update');
    sendUpdateEvent(update.CHECKING);
  });
  client.on('update-available', ({ version, releaseNotes }) => {
    appendUpdaterLog(`event: update-available version=${version}`);
    downloaded = undefined;
    setUpdateWindowMode(true);
    const notes = typeof releaseNotes === 'string' ? { releaseNotes } : {};
    const info = { version, currentVersion: app.getVersion(), ...notes };
    state = { status: 'available', info };
    sendUpdateEvent(update.AVAILABLE, info);
    showWindow(updaterWindow());
  });
  client.on('update-not-available', ({ version }) => {
    appendUpdaterLog(`event: update-not-available version=${version}`);
    downloaded = undefined;
    offered = false;
    state = null;
    setUpdateWindowMode(false);
    sendUpdateEvent(update.NOT_AVAILABLE);
  });
  client.on('error', ({ message = '未知错误', stack = '' }) => {
    appendUpdaterLog(`event: error message=${message} stack=${stack}`);
    downloaded = undefined;
    fail(message);
  });
  client.on('download-progress', ({ bytesPerSecond, percent, transferred, total }) => {
    const progress = { bytesPerSecond, percent, transferred, total };
    state = { status: 'progress', info: announced(), progress };
    sendUpdateEvent(update.PROGRESS, progress);
  });
  client.on('update-downloaded', ({ version, downloadedFile }) => {
    appendUpdaterLog(`event: update-downloaded version=${version} file=${downloadedFile ?? 'null'}`);
    downloaded = { version, installer: downloadedFile };
    offered = true;
    state = { status: 'downloaded', info: announced(version) };
    sendUpdateEvent(update.PROGRESS, COMPLETE);
    sendUpdateEvent(update.DOWNLOADED, { version });
    console.log(`[updater] 新版本 ${version} 已下载完成，准备自动安装并重启`);
    setImmediate(installByItself);
  });
}

async function installByItself(): Promise<void> {
  try {
    if (await installUpdateOnce()) return;
    fail('自动安装未完成，请关闭更新窗口后在主界面点击“更新”重试');
    appendUpdaterLog('自动安装未完成');
  } catch (error) {
    const { message } = error as Error;
    fail(message);
    appendUpdaterLog(`自动安装失败: ${message}`);
  }
}

/** Concurrent calls share one attempt; none is made after a success. */
function installUpdateOnce(): Promise<boolean> {
  installing ??= installDownloaded().finally(() => {
    if (!shell.installerLaunched) installing = undefined;
  });
  return installing;
}

async function installDownloaded(): Promise<boolean> {
  if (downloaded) return runElevatedInstall(await updateClient(), downloaded.installer);
  console.warn('[updater] 未发现已下载完成的更新，忽略安装请求');
  // A new check finds or downloads the file again, and the install follows automatically.
  if (offered && state?.status === 'error') checkAgain();
  return false;
}

/** Hidden until there is an update. The first check waits for this page, and so for the more important ones. */
function createUpdaterWindow(): BrowserWindow {
  const window = keepWindow(
    'UpdaterWindow',
    createPageWindow({ width: 880, height: 600, resizable: false, maximizable: false }),
  );
  window.webContents.on('did-finish-load', () => replayUpdateState(window));
  window.once('closed', () => {
    if (!shell.quitting) setUpdateWindowMode(false);
  });
  loadPage(window, 'updater')
    .catch((error) => {
      console.error('[updater] 更新窗口加载失败:', error);
      if (!window.isDestroyed()) window.destroy();
    })
    .then(() => {
      if (!started) void checkAtStart();
    });
  return window;
}

const updaterWindow = (): BrowserWindow => shell.windows.UpdaterWindow ?? createUpdaterWindow();

/** Replays the update events for a page that loaded after them. */
function replayUpdateState(window: BrowserWindow): void {
  if (!state) return;
  if (state.status === 'error') {
    sendTo(window, update.ERROR, { message: state.message });
    return;
  }
  sendTo(window, update.AVAILABLE, state.info);
  if (state.status === 'progress') sendTo(window, update.PROGRESS, state.progress);
  if (state.status === 'downloaded') {
    sendTo(window, update.PROGRESS, COMPLETE);
    sendTo(window, update.DOWNLOADED, { version: state.info.version });
  }
}

export function registerUpdater(): void {
  listen(update.CHECK, checkAgain);
  answer(update.INSTALL, installUpdateOnce);
  answer(update.STATE, () => state);
  lifecycle.on('main-started', () => {
    if (downloaded) sendTo(shell.windows.MainWindow, update.DOWNLOADED, { version: downloaded.version });
  });
  lifecycle.on('front-window', updaterWindow);
}
