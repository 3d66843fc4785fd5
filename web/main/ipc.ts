import { type BrowserWindow, type IpcMainEvent, type IpcMainInvokeEvent, ipcMain } from 'electron';
import type { AnswerOf, ArgsOf, Event, Request, Send } from '../../bridge/channels.ts';
import { shell, type WindowKind } from './shell.ts';
import { isOwnPage } from './windows/routes.ts';

type AnyChannel = Send<unknown[]> | Request<unknown, unknown[]>;
type PageEvent = IpcMainEvent | IpcMainInvokeEvent;

interface Guard {
  /** Only this window's page is obeyed. */
  from?: WindowKind;
}

/** A page that is just leaving has no frame any more. */
const addressOf = ({ senderFrame, sender }: PageEvent): string =>
  senderFrame?.url ?? (sender.isDestroyed() ? '' : sender.getURL());

/** Why a message is refused, if it is: only our own pages are heard, with the arguments that the channel's table names. */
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

/** Null counts as missing, as an argument and as a field of one. */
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

/** For the channels that act on the whole computer: the login window runs a script that it has downloaded. */
export const MAIN_ONLY = { from: 'MainWindow' } as const;

/** Nothing happens when the window is gone; the message is lost when its page doesn't listen. */
export function sendTo<Payload>(
  window: BrowserWindow | undefined,
  channel: Event<Payload>,
  ...payload: [Payload] extends [undefined] ? [] : [payload: Payload]
): void {
  if (window && !window.isDestroyed()) window.webContents.send(channel.name, ...payload);
}
