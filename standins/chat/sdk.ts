// The chat SDK of a page in the mode "standins": the same calls and events, answered by the stand-in service.
import {
  type ChatClient,
  type ChatInstance,
  type ChatLibrary,
  EVENTS,
  type IMMessage,
  TYPES,
} from '../../ui/messaging/session/sdk.ts';
import { postApiStoragePresign } from '../../ui/service/operations/storage.ts';
import { settings } from '../../ui/service/settings.ts';
import type { Login, SignedIn } from './service.ts';

class ChatError extends Error {
  readonly code: number;

  constructor(code: number, message: string) {
    super(message);
    this.code = code;
  }
}

interface Frame {
  id?: number;
  event?: string;
  data?: unknown;
  code?: number;
  message?: string;
  order?: number;
}

/** One WebSocket to the service; `ended` is called when the remote side closes it. */
async function connect(hear: (frame: Frame) => void, ended: () => void) {
  // Replacing the leading "http" turns http into ws and https into wss, as the "s" stays in place.
  const socket = new WebSocket(`${settings.SERVICE_BASE_URL.replace(/^http/, 'ws')}/chat`);
  const calls = new Map<number, { resolve: (data: never) => void; reject: (error: Error) => void }>();
  let count = 0;
  // Until the socket opens, an error rejects `connect` itself. `onclose` is set after this wait,
  // so a failed attempt never calls `ended`.
  await new Promise<void>((resolve, reject) => {
    socket.onopen = () => resolve();
    socket.onerror = () => reject(new ChatError(2801, '网络异常'));
  });
  socket.onmessage = ({ data }) => {
    const frame = JSON.parse(data) as Frame;
    // Calls are numbered from 1, so a frame without an id looks up 0, finds nothing and goes to
    // `hear` as an event.
    const call = calls.get(frame.id ?? 0);
    if (!call) return hear(frame);
    calls.delete(frame.id ?? 0);
    // The presence of a code, not its value, marks a failed call.
    if (frame.code === undefined) call.resolve(frame.data as never);
    else call.reject(new ChatError(frame.code, frame.message ?? ''));
  };
  const closed = new AbortController();
  // A browser keeps the sockets of a page that went offline open for a while.
  addEventListener('offline', () => socket.close(), { signal: closed.signal });
  // A connection that is lost can't answer any more, so every pending call is rejected before
  // `ended` starts the repair.
  socket.onclose = () => {
    closed.abort();
    for (const { reject } of calls.values()) reject(new ChatError(2801, '网络异常'));
    ended();
  };
  return {
    ask<T>(operation: string, options: unknown[]): Promise<T> {
      count += 1;
      const id = count;
      socket.send(JSON.stringify({ id, operation, options }));
      // Registering after the send is early enough: the answer arrives as an event, which can't
      // run before this code has finished.
      return new Promise<T>((resolve, reject) => calls.set(id, { resolve, reject }));
    },
    close() {
      closed.abort();
      // Without this, a deliberate close would call `ended` too and `repair` would start.
      socket.onclose = null;
      socket.close();
    },
  };
}

type Connection = Awaited<ReturnType<typeof connect>>;
type Handler = (event: { name: string; data: unknown }) => void;

const handlers = new Map<string, Set<Handler>>();
let connection: Connection | undefined;
let login: Login | undefined;
let session: SignedIn | undefined;
let unread = 0;
/** Messages that couldn't be sent: the SDK keeps them in its history, and `deleteMessage` leaves them there. */
const failed: IMMessage[] = [];

function emit(name: string, data?: unknown) {
  for (const handler of handlers.get(name) ?? []) handler({ name, data });
}

function hear({ event = '', data, order }: Frame) {
  // Remembers how far this session has received; `repair` sends it as `after` to ask for what came
  // later.
  if (session && order !== undefined) session.order = order;
  if (event === EVENTS.TOTAL_UNREAD_MESSAGE_COUNT_UPDATED) unread = data as number;
  const { type } = (data ?? {}) as { type?: string };
  // For every kick except an expired credential, the SDK signs out by itself before it emits the event.
  if (event === EVENTS.KICKED_OUT && type !== String(TYPES.KICKED_OUT_USERSIG_EXPIRED)) leave();
  // After an expired credential it stays signed in, but nothing reaches the cloud until a logout and a new login.
  else if (event === EVENTS.KICKED_OUT) disconnect();
  emit(event, data);
}

/**
 * Used by both the first login and `repair`. The shared variables change only once the service has
 * accepted the login, so a refusal leaves the earlier session in place. Returns the missed
 * messages for the caller to announce.
 */
async function enter(wanted: Login) {
  const opened = await connect(hear, repair);
  try {
    session = await opened.ask<SignedIn>('login', [wanted]);
  } catch (error) {
    opened.close();
    throw error;
  }
  connection = opened;
  login = wanted;
  unread = session.unread;
  return session.missed;
}

/** The SDK handles network loss itself: the session stays ready, and missed messages arrive after reconnecting. */
async function repair() {
  // From here until `enter` succeeds, remote calls are rejected as a network error while `isReady`
  // stays true.
  connection = undefined;
  emit(EVENTS.NET_STATE_CHANGE, { state: 'disconnected' });
  // Two things end the loop: a restored connection, or `disconnect` clearing `login`.
  while (login && !connection) {
    await new Promise((resolve) => setTimeout(resolve, 1000));
    // A logout may have happened during the wait, and reconnecting then would sign the user in
    // again.
    if (!login) return;
    if (!navigator.onLine) continue;
    emit(EVENTS.NET_STATE_CHANGE, { state: 'connecting' });
    try {
      // `enter` replaces the session and the unread count, so the events below already describe
      // the new state.
      const missed = await enter({ ...login, after: session?.order });
      emit(EVENTS.NET_STATE_CHANGE, { state: 'connected' });
      if (missed.length > 0) emit(EVENTS.MESSAGE_RECEIVED, missed);
      emit(EVENTS.CONVERSATION_LIST_UPDATED);
      emit(EVENTS.TOTAL_UNREAD_MESSAGE_COUNT_UPDATED, unread);
    } catch (error) {
      // This code means the credential has expired, so trying again with the same one is
      // pointless. Other errors lead to another attempt a second later.
      if ((error as ChatError).code === 70001) {
        emit(EVENTS.KICKED_OUT, { type: TYPES.KICKED_OUT_USERSIG_EXPIRED });
        return;
      }
      emit(EVENTS.NET_STATE_CHANGE, { state: 'disconnected' });
    }
  }
}

/**
 * Keeps the session, unlike `leave`. Clearing `login` is what stops a repair that is under way.
 */
function disconnect() {
  connection?.close();
  connection = undefined;
  login = undefined;
}

function leave() {
  disconnect();
  // Makes a second call harmless: `SDK_NOT_READY` is emitted once for each session, after the
  // session is cleared, so that handlers already see `isReady` as false.
  if (!session) return;
  session = undefined;
  unread = 0;
  emit(EVENTS.SDK_NOT_READY);
}

/** Wraps a call that goes to the service. Without a session it throws synchronously, as most SDK calls do. */
const remote =
  (operation: string) =>
  (...options: unknown[]) => {
    if (!session) throw new ChatError(2024, `${operation} failed: not logged in`);
    // Signed in but between connections: the failure arrives as a rejected promise, not as a
    // synchronous throw.
    if (!connection) return Promise.reject(new ChatError(2801, '网络异常'));
    return connection.ask(operation, options).then((data) => ({ code: 0, data }));
  };

/**
 * Builds a message locally without contacting the service, so it works offline too. The id made
 * here goes along with the message, and `conversationID` later lets `getMessageList` find the
 * message if sending fails.
 */
const create =
  (type: IMMessage['type'], describe: (payload: { text: string; file: File }) => object) =>
  ({ to, conversationType, payload, cloudCustomData = '' }: Parameters<ChatClient['createTextMessage']>[0]) => {
    const { userID = '', nick = '', avatar = '' } = session?.profile ?? {};
    return {
      ID: `${userID}-${crypto.randomUUID()}`,
      type,
      payload: describe(payload),
      conversationID: conversationType + to,
      conversationType,
      to,
      from: userID,
      nick,
      avatar,
      flow: 'out',
      time: Math.floor(Date.now() / 1000),
      status: 'unSend',
      cloudCustomData,
      sequence: 0,
      isRevoked: false,
      isDeleted: false,
    } as IMMessage;
  };

/** The files of unsent messages, by message payload. */
const files = new WeakMap<object, File>();
/**
 * The payload object itself is the key, so a message sent with a copy of its payload would lose
 * its file. The weak map lets go of the file together with the payload.
 */
const keep = <T extends object>(payload: T, file: File): T => {
  files.set(payload, file);
  return payload;
};

/**
 * Takes two steps: the service hands out an upload address, then the file goes there directly.
 * Both requests name the same content type, with a general one for files whose type is empty.
 */
async function store(file: File): Promise<string> {
  const content_type = file.type || 'application/octet-stream';
  const { data } = await postApiStoragePresign({ body: { filename: file.name, file_type: 'chat', content_type } });
  const { upload_url = '', object_key } = data.data;
  const answer = await fetch(upload_url, { method: 'PUT', headers: { 'Content-Type': content_type }, body: file });
  if (!answer.ok) throw new ChatError(2350, '文件上传失败');
  return `${settings.STORAGE_BASE_URL}/${object_key}`;
}

const MEGABYTE = 1024 * 1024;

/**
 * Checks everything before storing, so a refused file is never transferred. An image of exactly 20
 * MB is refused, while another file of exactly 100 MB passes. Afterwards the stored address is
 * written into the message, replacing an image's local blob URL, which other clients couldn't
 * open.
 */
async function upload(message: IMMessage, file: File) {
  const isImage = message.type === TYPES.MSG_IMAGE;
  if (isImage && !/\.(jpe?g|gif|png|bmp|webp)$/i.test(file.name)) throw new ChatError(2252, 'Unsupported image format');
  if (isImage && file.size >= 20 * MEGABYTE) throw new ChatError(2253, 'The image has 20 MB or more');
  if (file.size > 100 * MEGABYTE) throw new ChatError(2402, 'The file exceeds 100 MB');
  if (file.size === 0) throw new ChatError(2108, 'The file is empty');
  const url = await store(file);
  if (isImage) message.payload.imageInfoArray[0].url = url;
  else message.payload.fileUrl = url;
}

/**
 * These names are sent unchanged as the operation. `sendMessage` and `getMessageList` are missing
 * because the client wraps them with work of its own.
 */
const answered = [
  'acceptFriendApplication',
  'createGroup',
  'deleteConversation',
  'deleteFriend',
  'deleteMessage',
  'getConversationList',
  'getConversationProfile',
  'getFriendApplicationList',
  'getMessageListHopping',
  'getUserProfile',
  'joinGroup',
  'refuseFriendApplication',
  'searchCloudMessages',
  'setMessageRead',
  'setMessageRemindType',
] as const;
const remoteCalls = Object.fromEntries(answered.map((name) => [name, remote(name)]));

const client: ChatInstance = {
  ...(remoteCalls as unknown as Pick<ChatClient, (typeof answered)[number]>),

  // Handlers are kept in a set, so adding the same one twice still calls it once per event.
  on: (event, handler) => handlers.set(event, (handlers.get(event) ?? new Set()).add(handler)),
  off: (event, handler) => handlers.get(event)?.delete(handler),
  setLogLevel() {},
  isReady: () => session !== undefined,
  getLoginUser: () => session?.profile.userID ?? '',
  getTotalUnreadMessageCount: () => unread,

  async login(wanted) {
    if (session) return { code: 0, data: { repeatLogin: true } };
    await enter(wanted).catch((error: ChatError) => {
      if (error.code === 2801) emit(EVENTS.NET_STATE_CHANGE, { state: 'disconnected' });
      throw error;
    });
    // The timer lets the caller's code after `await login()` run before the event.
    setTimeout(() => emit(EVENTS.SDK_READY), 1);
    return { code: 0, data: {} };
  },
  async logout() {
    leave();
  },
  async destroy() {
    leave();
  },

  createTextMessage: create(TYPES.MSG_TEXT, ({ text }) => ({ text })),
  createImageMessage: create(TYPES.MSG_IMAGE, ({ file }) =>
    keep({ imageInfoArray: [{ url: URL.createObjectURL(file), size: file.size, width: 0, height: 0 }] }, file),
  ),
  createFileMessage: create(TYPES.MSG_FILE, ({ file }) =>
    keep({ fileName: file.name, fileSize: file.size, fileUrl: '' }, file),
  ),
  async sendMessage(message) {
    try {
      const file = files.get(message.payload);
      // The upload must finish first, since it puts the file's address into the payload that is
      // sent. Text messages have no file and skip it.
      if (file) await upload(message, file);
      return await (remote('sendMessage')(message) as ReturnType<ChatClient['sendMessage']>);
    } catch (error) {
      // Marks the caller's own object. The synchronous throw of a call without a session lands
      // here as well, so that message is kept too.
      failed.push(Object.assign(message, { status: 'fail' }));
      throw error;
    }
  },
  async getMessageList(options) {
    const { data } = await (remote('getMessageList')(options) as ReturnType<ChatClient['getMessageList']>);
    // Unsent messages join the newest page alone, which is requested without `nextReqMessageID`;
    // otherwise each older page would repeat them.
    const unsent = failed.filter((one) => one.conversationID === options.conversationID && !options.nextReqMessageID);
    return { data: { ...data, messageList: [...data.messageList, ...unsent].sort((a, b) => a.time - b.time) } };
  },
};

/**
 * Every `create` returns the same client, as the connection and session belong to the module.
 */
export default { create: () => client } satisfies ChatLibrary;
