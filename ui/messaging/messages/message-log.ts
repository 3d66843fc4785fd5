// The rows of one conversation: its history, what is said and taken back meanwhile, and what the viewer sends. Every
// chat screen keeps one and draws it with `MessageList`.
import { disposables } from '../../kit/disposables.ts';
import { type Clock, sleep, systemClock } from '../../kit/flow.ts';
import { createStore, type Observable } from '../../kit/store.ts';
import { playSound, type SoundName } from '../../service/preferences/sound.ts';
import { type ChatMessage, imMessageToChatMessage, insertDateSeparators } from '../formats/chat-message.ts';
import {
  deleteLocalIMMessage,
  getIMMessageSequence,
  removeDeletedChatMessage,
  removeRevokedChatMessages,
} from '../formats/message-rows.ts';
import { imSession } from '../session/im.ts';
import type { IMSession } from '../session/im-session.ts';
import type { ChatClient, IMMessage } from '../session/sdk.ts';

const NOTICE_TIME = 2000;
const SECOND_TRY = 180;
/** The network's state, as its event tells it. */
const CONNECTED = 2;

export interface MessageLogState {
  /** Oldest first. */
  rows: ChatMessage[];
  /** True until the first history is there. */
  loading: boolean;
  /** The last history couldn't be read. */
  failed: boolean;
  /** A short line over the rows, or none. */
  notice: string;
}

export interface MessageLogOptions {
  /** As the chat cloud names it: "C2C7", "GROUPch_12". */
  conversationId: string;
  /** Stands before its lines in the console: "TextChannel". */
  tag: string;
  /** Puts a row before the first message of each day. */
  days?: boolean;
  /** Tries a history again that failed or came empty, as that of a group may that was joined just now. */
  triesTwice?: boolean;
  /** The cue for messages of others. */
  cue?: SoundName;
  /** What a message becomes here, or nothing; `live` is false for history and for what the viewer sends. */
  convert?: (message: IMMessage, viewerId: string, live: boolean) => ChatMessage | undefined;
  /** Runs before history is read: joins the group, say. It asks `isOver` after each wait. */
  enter?: (isOver: () => boolean) => Promise<unknown>;
  onHistory?: (messages: IMMessage[]) => void;
  /** What arrives in this conversation, the viewer's own messages from other windows included. */
  onReceived?: (messages: IMMessage[]) => void;
  /** Given to those who may take back a group's messages for everybody. */
  recall?: (sequence: number) => Promise<unknown>;
  session?: Pick<IMSession, 'getIM' | 'isIMReady' | 'onIMReady' | 'onIMEvent'>;
  clock?: Clock;
}

export interface MessageLog extends Observable<MessageLogState> {
  readonly conversationId: string;
  /** Reads the history as soon as the chat is ready, and follows what happens: `useEffect(() => log.open(), [log]);` */
  open(): () => void;
  /** Reads the history once more. */
  reload(): void;
  /** Shows the message at once and sends it. After a failure, which reaches the caller, its row stays. */
  send(message: IMMessage): Promise<void>;
  /** Adds rows of the screen's own. */
  add(rows: ChatMessage[]): void;
  /** Takes a message away, for everybody where `recall` allows it, and says how that went: false leaves the question open. */
  remove(message: ChatMessage): Promise<boolean>;
  markRead(): Promise<void>;
  /** Shows a line for two seconds. */
  say(notice: string): void;
}

/** On its way to the cloud, or refused by it: no history holds such a row. */
export const isUnsent = ({ isMine = false, rawIMMessage }: ChatMessage): boolean =>
  isMine && rawIMMessage !== undefined && rawIMMessage.status !== 'success';

export function createMessageLog({
  conversationId,
  tag,
  days = false,
  triesTwice = false,
  cue = 'message-received',
  convert = (message, viewerId) => imMessageToChatMessage(message, viewerId),
  enter,
  onHistory,
  onReceived,
  recall,
  session = imSession,
  clock = systemClock,
}: MessageLogOptions): MessageLog {
  const state = createStore<MessageLogState>({ rows: [], loading: true, failed: false, notice: '' });
  const change = (changed: Partial<MessageLogState>) => state.set((now) => ({ ...now, ...changed }));
  const setRows = (rows: ChatMessage[]) => change({ rows: days ? insertDateSeparators(rows) : rows });
  let opened = disposables();
  let clearNotice = () => {};

  const readyClient = () => (session.isIMReady() ? session.getIM() : undefined);
  const rowsOf = (messages: IMMessage[], im: ChatClient, live = false) =>
    messages.flatMap((message) => convert(message, im.getLoginUser(), live) ?? []);

  function add(added: ChatMessage[]) {
    const { rows } = state.get();
    const known = new Set(rows.map((row) => row.id));
    const fresh = added.filter((row) => !known.has(row.id));
    if (fresh.length > 0) setRows([...rows, ...fresh]);
    return fresh.length > 0;
  }

  async function readHistory(im: ChatClient): Promise<IMMessage[]> {
    const ask = async () => (await im.getMessageList({ conversationID: conversationId })).data.messageList ?? [];
    if (!triesTwice) return ask();
    const first = await ask().catch((error: unknown) => ({ error }));
    if (Array.isArray(first) && first.length > 0) return first;
    await sleep(SECOND_TRY, { clock });
    const second = readyClient() ? await ask() : [];
    if (second.length === 0 && !Array.isArray(first)) throw first.error;
    return second;
  }

  async function load({ isOver }: { isOver: () => boolean }) {
    const before = new Set(state.get().rows);
    change({ loading: true, failed: false });
    try {
      await enter?.(isOver);
      const im = readyClient();
      if (isOver() || !im) return;
      const messages = await readHistory(im);
      if (isOver()) return;
      const history = rowsOf(messages, im);
      const known = new Set(history.map((row) => row.id));
      // What was said while the history was on its way stands behind it, and so does what isn't sent.
      const since = state.get().rows.filter((row) => (!before.has(row) || isUnsent(row)) && !known.has(row.id));
      if (history.length > 0) setRows([...history, ...since]);
      onHistory?.(messages);
    } catch (error) {
      if (isOver()) return;
      console.error(`[${tag}] getMessageList 失败:`, error);
      change({ failed: true });
    } finally {
      if (!isOver()) change({ loading: false });
    }
  }

  function receive(messages: IMMessage[]) {
    const im = readyClient();
    const here = messages.filter((message) => message.conversationID === conversationId);
    if (!im || here.length === 0) return;
    onReceived?.(here);
    const viewer = im.getLoginUser();
    const others = here.filter((message) => message.from !== viewer);
    if (add(rowsOf(others, im, true))) playSound(cue);
  }

  function say(notice: string) {
    clearNotice();
    change({ notice });
    clearNotice = clock.after(NOTICE_TIME, () => change({ notice: '' }));
  }

  function reload() {
    const mine = opened;
    if (!mine.disposed) mine.add(session.onIMReady(() => load({ isOver: () => mine.disposed })));
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    conversationId,
    say,
    add,
    reload,

    open() {
      opened.dispose();
      const mine = disposables();
      opened = mine;
      mine.add(session.onIMEvent('MESSAGE_RECEIVED', receive));
      mine.add(
        session.onIMEvent('MESSAGE_REVOKED', (event) => {
          change({ rows: removeRevokedChatMessages(state.get().rows, event, conversationId) });
        }),
      );
      mine.add(
        session.onIMEvent('NET_STATE_CHANGE', ({ code }) => {
          if (code === CONNECTED && state.get().failed) reload();
        }),
      );
      reload();
      return mine.dispose;
    },

    async send(message) {
      const im = readyClient();
      if (!im) throw new Error('IM 未连接');
      const rows = rowsOf([message], im);
      add(rows);
      const { data } = await im.sendMessage(message);
      const sent = data?.message && rowsOf([data.message], im)[0];
      if (sent) setRows(state.get().rows.map((row) => (row.id === rows[0]?.id ? sent : row)));
    },

    async remove(message) {
      const sequence = getIMMessageSequence(message);
      const im = readyClient();
      const failed = (notice: string) => {
        say(notice);
        return false;
      };
      if (recall && !sequence && !message.isMine) return failed('缺少消息序号');
      const forAll = recall && sequence;
      if (!forAll && !im) return failed('IM 未连接');
      try {
        await (forAll ? recall(sequence) : deleteLocalIMMessage(im as ChatClient, message));
      } catch (error) {
        console.error(`[${tag}] ${forAll ? 'recallMessage' : 'deleteMessage'} 失败:`, error);
        return failed('删除失败');
      }
      change({ rows: removeDeletedChatMessage(state.get().rows, message.id) });
      say('已删除');
      return true;
    },

    async markRead() {
      try {
        await session.getIM()?.setMessageRead({ conversationID: conversationId });
      } catch (error) {
        console.warn(`[${tag}] 标记已读失败:`, error);
      }
    },
  };
}
