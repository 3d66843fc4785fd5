import { type BrowserWindow, type IpcMainEvent, type IpcMainInvokeEvent, ipcMain } from 'electron';
import type { AnswerOf, ArgsOf, Event, Request, Send } from '../../bridge/channels.ts';
import { shell, type WindowKind } from './shell.ts';
import { isOwnPage } from './windows/routes.ts';

type AnyChannel = Send<unknown[]> | Request<unknown, unknown[]>;
type PageEvent = IpcMainEvent | IpcMainInvokeEvent;

interface Guard {
  /** Accept messages only from this window. */
  from?: WindowKind;
}

/** A page that is unloading has no frame. */
const addressOf = ({ senderFrame, sender }: PageEvent): string =>
  senderFrame?.url ?? (sender.isDestroyed() ? '' : sender.getURL());

/** The reason to refuse a message, if any: it must come from our own pages, with the arguments in the channel table. */
function refusalOf(
  { name, accepts }: AnyChannel,
  { from }: Guard,
  event: PageEvent,
  args: unknown[],
): string | undefined {
  if (from && event.sender !== shell.windows[from]?.webContents) return '当前窗口不能执行此操作';
  if (isOwnPage(addressOf(event)) && accepts(args)) return undefined;
  console.warn('[main] 拒绝页面消息:', name);
  return '无效的参数';
}

/** Null counts as missing, both as an argument and as a field of one. */
function withoutNull(value: unknown): unknown {
  if (value === null) return undefined;
  if (typeof value !== 'object' || Array.isArray(value)) return value;
  return Object.fromEntries(Object.entries(value).filter(([, field]) => field !== null));
}

export function listen<Channel extends Send<unknown[]>>(
  channel: Channel,
  handler: (event: IpcMainEvent, ...args: ArgsOf<Channel>) => void,
  guard: Guard = {},
): void {
  ipcMain.on(channel.name, (event, ...args: unknown[]) => {
    if (!refusalOf(channel, guard, event, args)) handler(event, ...(args.map(withoutNull) as ArgsOf<Channel>));
  });
}

/** A refused request rejects, unless `refused` gives its failure value. */
export function answer<Channel extends Request<unknown, unknown[]>>(
  channel: Channel,
  handler: (event: IpcMainInvokeEvent, ...args: ArgsOf<Channel>) => AnswerOf<Channel> | Promise<AnswerOf<Channel>>,
  { refused, ...guard }: Guard & { refused?(reason: string): AnswerOf<Channel> } = {},
): void {
  ipcMain.handle(channel.name, (event, ...args: unknown[]) => {
    const reason = refusalOf(channel, guard, event, args);
    if (!reason) return handler(event, ...(args.map(withoutNull) as ArgsOf<Channel>));
    if (refused) return refused(reason);
    throw new TypeError(reason);
  });
}

/** For channels that affect the whole computer, since the login window runs a downloaded script. */
export const MAIN_ONLY = { from: 'MainWindow' } as const;

/** Does nothing if the window is gone; the message is dropped if its page has no listener. */
export function sendTo<Payload>(
  window: BrowserWindow | undefined,
  channel: Event<Payload>,
  ...payload: [Payload] extends [undefined] ? [] : [payload: Payload]
): void {
  if (window && !window.isDestroyed()) window.webContents.send(channel.name, ...payload);
}
