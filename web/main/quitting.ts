// All the ways in which the main process quits.
import { app, type BrowserWindow, dialog } from 'electron';
import { stopAndDisposeAccelerator } from './acceleration/accelerator.ts';
import { postToService } from './service.ts';
import { callSessionEnd } from './session.ts';
import { lifecycle, shell } from './shell.ts';
import { sleep } from './sleep.ts';
import { isDrawing } from './system/draw-svg.ts';

/**
 * Half the sign-out limit, so that a logout call without an answer can still leave time to clear
 * the tokens in the page.
 */
const LOGOUT_CALL_LIMIT_MS = 1500;
const SIGN_OUT_LIMIT_MS = 3000;
const CRASH_STOP_LIMIT_MS = 5000;

/**
 * Runs more than once per quit: `quit` calls it, and so does each before-quit event. Listeners to
 * 'quitting' must tolerate the repetition.
 */
function beginQuitting(): void {
  shell.quitting = true;
  lifecycle.emit('quitting');
}

/** A quit requested by the user, from the title bar or the tray. */
export function quit(): void {
  beginQuitting();
  app.quit();
}

/** The first quit waits for the cleanup; later ones don't repeat it. */
let ending = false;

/**
 * The first pass is cancelled and starts `end`, which sets `allowClose` and quits again; the
 * second pass then returns early and lets Electron go on.
 */
function handleBeforeQuit(event: Electron.Event): void {
  beginQuitting();
  if (shell.allowClose) return;
  event.preventDefault();
  if (ending) return;
  ending = true;
  // Reset even after a refusal, so that the user can try to quit again.
  void end().finally(() => {
    ending = false;
  });
}

/**
 * The accelerator must stop before the user is signed out: if it doesn't, the session is kept and
 * the quit is called off.
 */
async function end(): Promise<void> {
  void callSessionEnd('begin()');
  if (!(await stopAndDisposeAccelerator())) {
    void callSessionEnd('cancel()');
    // Cleared before the event, so that its listeners already see an application that stays open.
    shell.quitting = false;
    lifecycle.emit('quit-refused');
    dialog.showErrorBox('停止加速失败', '当前加速器未能停止，请先停止加速后再退出。');
    return;
  }
  if (shell.windows.MainWindow) await quitTimeLogout(shell.windows.MainWindow);
  // Without this, the next before-quit would be cancelled too and the quit would never end.
  shell.allowClose = true;
  app.quit();
}

/** Signs out at quit, unless the user chose to stay signed in. A page that hangs times out. */
async function quitTimeLogout({ webContents }: BrowserWindow): Promise<void> {
  const signOut = async () => {
    // Lets the page finish its session before the tokens are read, in case that changes them.
    const { stays, token } = await webContents.executeJavaScript(`(async () => {
      await globalThis.zovoSessionEnd?.finish('quit');
      return {
        stays: localStorage.getItem('zovo_auto_login') === '1',
        token: sessionStorage.getItem('zovo_access_token') || localStorage.getItem('zovo_access_token'),
      };
    })()`);
    if (stays) return;
    if (token) {
      // A failed call is only logged, so the tokens are removed from the page regardless.
      await postToService('/api/auth/logout', token, LOGOUT_CALL_LIMIT_MS).catch((error) =>
        console.warn('[Auth] logout 通知失败:', error),
      );
    }
    await webContents.executeJavaScript(`for (const key of ['zovo_access_token', 'zovo_refresh_token']) {
      sessionStorage.removeItem(key);
      localStorage.removeItem(key);
    }
    localStorage.removeItem('zovo_auto_login');`);
  };
  const late = sleep(SIGN_OUT_LIMIT_MS).then(() => {
    throw new Error(`页面 ${SIGN_OUT_LIMIT_MS} ms 内没有应答`);
  });
  // The race doesn't stop `signOut`; it only stops waiting. Any failure is logged, and the quit
  // goes on.
  await Promise.race([signOut(), late]).catch((error) => console.warn('[Auth] 退出时 token 清理失败:', error));
}

/**
 * Set before the error box and the waiting, `crashHandled` keeps a second crash from repeating all
 * this. Other reasons, such as a killed process, are ignored.
 */
async function handleRendererCrash({ reason, exitCode }: Electron.RenderProcessGoneDetails): Promise<void> {
  if (reason !== 'crashed' || !shell.isWindows || shell.crashHandled) return;
  shell.crashHandled = true;
  const { name, message, stack = '' } = new Error(`reason=${reason}, exitCode=${exitCode}`);
  dialog.showErrorBox(
    'ZOVO 启动失败',
    `渲染进程异常退出（render-process-gone）：\n${name}: ${message}\n${stack}\n\n请重新启动；若持续出现，请联系客服并附上日志。`,
  );
  // `app.exit` emits no before-quit, so `end` won't run and the accelerator has to be stopped
  // here, for at most five seconds.
  await Promise.race([stopAndDisposeAccelerator(), sleep(CRASH_STOP_LIMIT_MS)]).catch((error) =>
    console.error('[Acc] 崩溃退出前停止加速失败:', error),
  );
  app.exit(1);
}

export function registerQuitting(): void {
  app.on('before-quit', handleBeforeQuit);
  app.on('window-all-closed', () => app.quit());
  app.on('render-process-gone', (_event, page, details) => {
    // A crashed drawing page mustn't end the application.
    if (!isDrawing(page)) void handleRendererCrash(details);
  });
}
