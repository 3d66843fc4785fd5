/*
 * Opens the chat window, or brings back the one already open, centred over the main window. A
 * chosen user reaches a new page through its address and an existing page through a message. The
 * shell's window record decides which path is taken, so there is one chat window at a time.
 */
import { type Rectangle, screen } from 'electron';
import { IpcChannels } from '../../../bridge/channels.ts';
import { listen, sendTo } from '../ipc.ts';
import { keepWindow, shell } from '../shell.ts';
import { centreOver, type Size } from './geometry.ts';
import { createPageWindow, loadPage } from './page-window.ts';
import { showWhenReady, wakeWindow } from './show.ts';

const SIZE = { width: 1040, height: 680 };

function centreOverMainWindow(size: Size): Rectangle | undefined {
  const main = shell.windows.MainWindow;
  // Undefined means there is no useful place to centre on; callers then leave the position as it
  // is or to the system.
  if (!main || main.isMinimized()) return undefined;
  const bounds = main.getBounds();
  return centreOver(bounds, size, screen.getDisplayMatching(bounds).workArea);
}

export function openChatWindow(userId?: string): void {
  const chat = shell.windows.ChatWindow;
  if (chat) {
    // A maximized chat keeps its place; otherwise it moves but keeps its current size.
    const bounds = chat.isMaximized() ? undefined : centreOverMainWindow(chat.getBounds());
    if (bounds) chat.setBounds(bounds);
    wakeWindow(chat, 'chat:open');
    if (userId) sendTo(chat, IpcChannels.chat.SELECT_USER, userId);
    return;
  }
  const window = keepWindow(
    'ChatWindow',
    createPageWindow({ ...SIZE, minWidth: 960, minHeight: 640, ...centreOverMainWindow(SIZE) }),
  );
  showWhenReady(window);
  loadPage(window, userId ? `chat?userId=${encodeURIComponent(userId)}` : 'chat').catch((error) => {
    console.error('[main] chat 窗口加载失败:', error);
    // The window may have been closed while its page was still loading.
    if (!window.isDestroyed()) window.destroy();
  });
}

export function registerChat(): void {
  // The wrapper drops the event, which would otherwise be taken for the user id.
  listen(IpcChannels.chat.OPEN, () => openChatWindow());
  listen(IpcChannels.chat.OPEN_WITH_USER, (_event, userId) => openChatWindow(userId));
  listen(IpcChannels.chat.CLOSE, () => shell.windows.ChatWindow?.close());
}
