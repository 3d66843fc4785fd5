// Signing in and out, which switches between the login window and the main window.
import { dialog } from 'electron';
import { IpcChannels } from '../../bridge/channels.ts';
import { stopAccelerationForExit } from './acceleration/accelerator.ts';
import { answer, listen } from './ipc.ts';
import { lifecycle, shell } from './shell.ts';
import { sleep } from './sleep.ts';
import { createLoginWindow } from './windows/login-window.ts';
import { navigateMainWindow } from './windows/navigation.ts';
import { showWhenReady, wakeWindow } from './windows/show.ts';
import { revealAfterSplash } from './windows/splash.ts';

/** More than the page's own limits: only a page that hangs takes this long. */
const PAGE_LIMIT_MS = 4000;

export function registerSession(): void {
  const { auth } = IpcChannels;
  listen(auth.SHOW_WINDOW, ({ sender }) => {
    // The main window reached the login page without a session. Signing in happens only in the login window.
    if (sender === shell.windows.MainWindow?.webContents) void signOut();
    else revealLoginWindow('auth:show-window');
  });
  listen(auth.LOGIN_SUCCESS, (_event, tokens) => {
    if (!tokens) return;
    shell.pendingTokens = tokens;
    enter('auth:login-success');
  });
  listen(auth.ALREADY_LOGGED_IN, () => enter('auth:already-logged-in'));
  answer(auth.CONSUME_PENDING_TOKENS, () => {
    const tokens = shell.pendingTokens;
    shell.pendingTokens = null;
    return tokens;
  });
  answer(auth.PREPARE_LOGOUT, prepareLogout);
  listen(auth.LOGOUT, signOut);
}

/** Open the main window first: without one, closing the login window quits. */
function enter(reason: string): void {
  navigateMainWindow('discover', reason);
  shell.windows.LoginWindow?.close();
}

function revealLoginWindow(reason: string): void {
  const { LoginWindow: login, StartupSplash: splash } = shell.windows;
  if (!login) return;
  if (splash) void revealAfterSplash(login);
  else wakeWindow(login, reason);
}

/** Calls `zovoSessionEnd` in the main window's page, whichever window signs out. */
export async function callSessionEnd(step: 'begin()' | "finish('sign-out')" | 'cancel()'): Promise<void> {
  const called = shell.windows.MainWindow?.webContents.executeJavaScript(`globalThis.zovoSessionEnd?.${step}`);
  await Promise.race([called, sleep(PAGE_LIMIT_MS)]).catch((error) => console.warn('[Auth] 页面收尾失败:', error));
}

async function prepareLogout(): Promise<boolean> {
  void callSessionEnd('begin()');
  if (await maySignOut()) {
    await callSessionEnd("finish('sign-out')");
    // Again, for a run that the page had already passed on when it was told.
    if (await maySignOut()) return true;
  }
  void callSessionEnd('cancel()');
  return false;
}

async function maySignOut(): Promise<boolean> {
  // At once: a page that is reloaded during its sign-out would claim the session again.
  shell.pendingTokens = null;
  const stopped = await stopAccelerationForExit();
  if (!stopped) dialog.showErrorBox('停止加速失败', '当前加速器未能停止，请先停止加速后再退出登录。');
  return stopped;
}

async function signOut(): Promise<void> {
  const main = shell.windows.MainWindow;
  if (!(await maySignOut())) return;
  // Meanwhile the user signed in again, or the application is quitting, which signs out by itself.
  if (shell.windows.MainWindow !== main || shell.quitting) return;
  lifecycle.emit('signed-out');
  if (shell.windows.LoginWindow) revealLoginWindow('auth:logout');
  else if (shell.windows.StartupSplash)
    createLoginWindow().once('ready-to-show', () => revealLoginWindow('auth:logout'));
  else showWhenReady(createLoginWindow());
  shell.windows.MainWindow?.destroy();
}
