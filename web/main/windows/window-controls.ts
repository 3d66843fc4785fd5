// IPC handlers for the custom title bars: every window is frameless.
import { BrowserWindow } from 'electron';
import { IpcChannels } from '../../../bridge/channels.ts';
import { answer, listen } from '../ipc.ts';
import { quit } from '../quitting.ts';

/**
 * Each handler resolves its target from the message's sender, so one registration serves every
 * window and a renderer can act only on its own.
 */
export function registerWindowControls(): void {
  const { MINIMIZE, MAXIMIZE, IS_MAXIMIZED, CLOSE, HIDE_TO_TRAY, QUIT } = IpcChannels.window;
  listen(MINIMIZE, ({ sender }) => BrowserWindow.fromWebContents(sender)?.minimize());
  listen(MAXIMIZE, ({ sender }) => {
    const window = BrowserWindow.fromWebContents(sender);
    // A null window falls through to the else branch, where the optional call does nothing.
    if (window?.isMaximized()) window.unmaximize();
    else window?.maximize();
  });
  // With no window found, the reply is false rather than undefined.
  answer(IS_MAXIMIZED, ({ sender }) => BrowserWindow.fromWebContents(sender)?.isMaximized() ?? false);
  listen(CLOSE, ({ sender }) => BrowserWindow.fromWebContents(sender)?.close());
  listen(HIDE_TO_TRAY, ({ sender }) => BrowserWindow.fromWebContents(sender)?.hide());
  listen(QUIT, ({ sender }) => {
    // quit takes no window, so the lookup serves purely as a guard.
    if (BrowserWindow.fromWebContents(sender)) quit();
  });
}
