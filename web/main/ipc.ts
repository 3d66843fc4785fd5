import { type BrowserWindow, type IpcMainEvent, type IpcMainInvokeEvent, ipcMain } from 'electron';
import type { AnswerOf, ArgsOf, Event, Request, Send } from '../../bridge/channels.ts';
import { shell, type WindowKind } from './shell.ts';

/** Only our own pages are heard, and only with the arguments that the channel's table names. */
function accepted(
  { name, accepts }: Send<unknown[]> | Request<unknown, unknown[]>,
  event: IpcMainEvent | IpcMainInvokeEvent,
  args: unknown[],
): boolean {
  // A page that is just leaving has no frame any more.
  const ours = event.senderFrame?.url.startsWith('app://') ?? true;
  if (ours && accepts(args)) return true;
  console.warn('[main] 拒绝页面消息:', name);
  return false;
}

export function listen<Channel extends Send<unknown[]>>(
  channel: Channel,
  handler: (event: IpcMainEvent, ...args: ArgsOf<Channel>) => void,
): void {
  ipcMain.on(channel.name, (event, ...args: unknown[]) => {
    if (accepted(channel, event, args)) handler(event, ...(args as ArgsOf<Channel>));
  });
}

export function answer<Channel extends Request<unknown, unknown[]>>(
  channel: Channel,
  handler: (event: IpcMainInvokeEvent, ...args: ArgsOf<Channel>) => AnswerOf<Channel> | Promise<AnswerOf<Channel>>,
): void {
  ipcMain.handle(channel.name, (event, ...args: unknown[]) => {
    if (!accepted(channel, event, args)) throw new TypeError('无效的参数');
    return handler(event, ...(args as ArgsOf<Channel>));
  });
}

/** Nothing happens when the window is gone; the message is lost when its page doesn't listen. */
export function sendTo<Payload>(
  window: BrowserWindow | undefined,
  channel: Event<Payload>,
  ...payload: [Payload] extends [undefined] ? [] : [payload: Payload]
): void {
  if (window && !window.isDestroyed()) window.webContents.send(channel.name, ...payload);
}

/** Some channels obey one window's page only. */
export const isFrom = (kind: WindowKind, { sender }: IpcMainEvent): boolean =>
  sender === shell.windows[kind]?.webContents;
