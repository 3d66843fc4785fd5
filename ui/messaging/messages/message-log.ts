// The rows of one conversation: its history, live messages, recalls and the viewer's own sends. Every chat screen has
// one and renders it with `MessageList`.
import { disposables } from '../../kit/disposables.ts';
import { type Clock, sleep, systemClock, Turns, throttle } from '../../kit/flow.ts';
import { createStore, type Observable } from '../../kit/store.ts';
import { playSound, type SoundName } from '../../service/preferences/sound.ts';
import { type ChatMessage, imMessageToChatMessage, insertDateSeparators } from '../formats/chat-message.ts';
import {
  deleteLocalIMMessage,
  getIMMessageSequence,
  insertByTime,
  isLater,
  removeDeletedChatMessage,
  removeRevokedChatMessages,
} from '../formats/message-rows.ts';
import { imSession } from '../session/im.ts';
import type { IMSession } from '../session/im-session.ts';
import { type ChatClient, type IMMessage, NET_STATE } from '../session/sdk.ts';

const NOTICE_TIME = 2000;
const SECOND_TRY = 180;
/** Throttle interval: the first row of a burst renders at once, the rest in batches. */
const LIVE_PAUSE = 64;

export interface MessageLogState {
  /** Oldest first. */
  rows: ChatMessage[];
  /** True until the history has first loaded. */
  loading: boolean;
  /** The last history load failed. */
  failed: boolean;
  /** A short notice above the rows; empty for none. */
  notice: string;
}

export interface MessageLogOptions {
  /** The chat SDK's id: "C2C7", "GROUPch_12". */
  conversationId: string;
  /** The prefix for console messages: "TextChannel". */
  tag: string;
  /** Inserts a date row before the first message of each day. */
  days?: boolean;
  /** With `days`: omits the first date row if the conversation had no history. */
  undatedStart?: boolean;
  /** Retries a failed or empty history load once, as can happen right after joining a group. */
  triesTwice?: boolean;
  /** Keeps rows when their message is recalled. */
  keepsRows?: boolean;
  /** The sound for other users' messages. */
  cue?: SoundName;
  /** Converts a message to a row, or undefined to hide it; `live` is false for history and the viewer's sends. */
  convert?: (message: IMMessage, viewerId: string, live: boolean) => ChatMessage | undefined;
  /** Runs before the history is loaded, for example to join the group. Must check `isOver` after each await. */
  enter?: (isOver: () => boolean) => Promise<unknown>;
  onHistory?: (messages: IMMessage[]) => void;
  /** Called when messages are shown for the first time, live or with the history. */
  onNewRows?: () => void;
  /** Called with this conversation's live messages, including the viewer's own from other windows. */
  onReceived?: (messages: IMMessage[]) => void;
  /** Recalls a group message for all members; pass it only for users with that permission. */
  recall?: (sequence: number) => Promise<unknown>;
  /** For a permission that can change while the conversation is open. */
  mayRecall?: () => boolean;
  session?: Pick<IMSession, 'getIM' | 'isIMReady' | 'onIMReady' | 'onIMEvent'>;
  clock?: Clock;
}

/** Subscribers are notified of live rows in batches, and of all other changes at once. */
export interface MessageLog extends Observable<MessageLogState> {
  readonly conversationId: string;
  /**
   * Loads the history once the chat is ready, and listens for changes: `useEffect(() => log.open(), [log]);` A group's
   * history is reloaded after each outage.
   */
  open(): () => void;
  /** Reloads the history. */
  reload(): void;
  /** Shows the message optimistically and sends it. On failure it rejects, and the row stays, marked `failed`. */
  send(message: IMMessage): Promise<void>;
  /** Adds local rows, such as room events. */
  add(rows: ChatMessage[]): void;
  /** Deletes a message, for all members if `recall` allows it, and shows a notice. Resolves to false on failure. */
  remove(message: ChatMessage): Promise<boolean>;
  /** `live` only changes the text logged on failure. */
  markRead(live?: boolean): Promise<void>;
  /** Shows a notice for two seconds. */
  say(notice: string): void;
}

/** The SDK keeps failed messages in its history and can't delete them, so their ids are remembered here. */
const deletedFailures = new Set<string>();

/** Still sending, or failed: the server's history doesn't contain such a row. */
export const isUnsent = ({ isMine = false, rawIMMessage }: ChatMessage): boolean =>
  isMine && rawIMMessage !== undefined && rawIMMessage.status !== 'success';

export function createMessageLog({
  conversationId,
  tag,
  days = false,
  undatedStart = false,
  triesTwice = false,
  keepsRows = false,
  cue = 'message-received',
  convert = (message, viewerId) => imMessageToChatMessage(message, viewerId),
  enter,
  onHistory,
  onNewRows,
  onReceived,
  recall,
  mayRecall = () => true,
  session = imSession,
  clock = systemClock,
}: MessageLogOptions): MessageLog {
  const isGroup = conversationId.startsWith('GROUP');
  let current: MessageLogState = { rows: [], loading: true, failed: false, notice: '' };
  const published = createStore(current);
  const publish = () => published.set(current);
  const publishLive = throttle(LIVE_PAUSE, publish, clock);
  const change = (changed: Partial<MessageLogState>, tell = publish) => {
    current = { ...current, ...changed };
    tell();
  };
  let hasHistory = false;
  const withDays = (rows: ChatMessage[]) => {
    const dated = days ? insertDateSeparators(rows) : rows;
    return undatedStart && !hasHistory && dated[0]?.type === 'date' ? dated.slice(1) : dated;
  };
  const loads = new Turns();
  let opened = disposables();
  let stopWaiting = () => {};
  let clearNotice = () => {};

  const readyClient = () => (session.isIMReady() ? session.getIM() : undefined);
  const rowsOf = (messages: IMMessage[], im: ChatClient, live = false) =>
    messages.flatMap((message) =>
      deletedFailures.has(message.ID) ? [] : (convert(message, im.getLoginUser(), live) ?? []),
    );

  const notShown = (rows: ChatMessage[]) => rows.filter(({ id }) => !current.rows.some((row) => row.id === id));

  function add(rows: ChatMessage[]) {
    const fresh = notShown(rows);
    if (fresh.length > 0) change({ rows: withDays([...current.rows, ...fresh]) });
  }

  function replace(id: string | undefined, next: (row: ChatMessage) => ChatMessage) {
    change({ rows: withDays(current.rows.map((row) => (row.id === id ? next(row) : row))) });
  }

  /** The SDK's memory lacks what was said in a group during an outage, but it alone has the messages that failed. */
  async function askHistory(im: ChatClient): Promise<IMMessage[]> {
    const options = { conversationID: conversationId };
    if (!isGroup) return (await im.getMessageList(options)).data.messageList ?? [];
    const answers = await Promise.all([im.getMessageListHopping(options), im.getMessageList(options)]);
    const [newest = [], remembered = []] = answers.map(({ data }) => data.messageList);
    const ids = new Set(newest.map(({ ID }) => ID));
    return [...newest, ...remembered.filter(({ ID, status }) => status === 'fail' && !ids.has(ID))];
  }

  async function readHistory(im: ChatClient): Promise<IMMessage[]> {
    const ask = () => askHistory(im);
    if (!triesTwice) return ask();
    const first = await ask().catch((error: unknown) => ({ error }));
    if (Array.isArray(first) && first.length > 0) return first;
    await sleep(SECOND_TRY, { clock });
    const second = readyClient() ? await ask() : [];
    if (second.length === 0 && !Array.isArray(first)) throw first.error;
    return second;
  }

  /** The history replaces older messages, unless it begins with a shown one: then none is missing between them. */
  function showHistory(messages: IMMessage[], im: ChatClient) {
    const history = rowsOf(messages, im);
    const fresh = notShown(history);
    const [first] = history;
    const ids = new Set(messages.map(({ ID }) => ID));
    const others = current.rows.filter(({ id }) => !ids.has(id));
    // Local and unsent rows always stay.
    const isOlder = (row: ChatMessage) => first && row.rawIMMessage?.status === 'success' && isLater(first, row);
    const older = first === fresh[0] ? [] : others.filter(isOlder);
    const newer = others.filter((row) => !isOlder(row));
    hasHistory ||= fresh.length > 0;
    change({ rows: withDays(insertByTime(older, [...history, ...newer])), loading: false });
    if (fresh.length > 0) onNewRows?.();
  }

  async function load() {
    const turn = loads.next();
    const isOver = () => turn.stale;
    if (current.failed) change({ loading: true, failed: false });
    try {
      await enter?.(isOver);
      const im = readyClient();
      if (isOver()) return;
      if (!im) throw new Error('IM 未连接');
      const messages = await readHistory(im);
      if (isOver()) return;
      showHistory(messages, im);
      onHistory?.(messages);
    } catch (error) {
      if (isOver()) return;
      console.error(`[${tag}] getMessageList 失败:`, error);
      change({ loading: false, failed: true });
    }
  }

  function receive(messages: IMMessage[]) {
    const im = readyClient();
    const here = messages.filter((message) => message.conversationID === conversationId);
    if (!im || here.length === 0) return;
    // The cloud can be reached again.
    if (current.failed) reload();
    onReceived?.(here);
    const viewer = im.getLoginUser();
    const others = here.filter((message) => message.from !== viewer);
    const fresh = notShown(rowsOf(others, im, true));
    if (fresh.length === 0) return;
    // After an outage, missed messages can arrive after newer ones.
    change({ rows: withDays(insertByTime(current.rows, fresh)) }, publishLive);
    playSound(cue);
    onNewRows?.();
  }

  function say(notice: string) {
    clearNotice();
    change({ notice });
    clearNotice = clock.after(NOTICE_TIME, () => change({ notice: '' }));
  }

  function reload() {
    stopWaiting();
    if (!opened.disposed) stopWaiting = session.onIMReady(load);
  }

  return {
    get: () => current,
    subscribe: published.subscribe,
    conversationId,
    say,
    add,
    reload,

    open() {
      opened.dispose();
      const mine = disposables();
      opened = mine;
      mine.add(() => {
        loads.end();
        stopWaiting();
        publishLive.cancel();
      });
      mine.add(session.onIMEvent('MESSAGE_RECEIVED', receive));
      mine.add(
        session.onIMEvent('MESSAGE_REVOKED', (event) => {
          if (keepsRows) return;
          const rows = removeRevokedChatMessages(current.rows, event, conversationId);
          if (rows !== current.rows) change({ rows });
        }),
      );
      mine.add(
        session.onIMEvent('NET_STATE_CHANGE', ({ code }) => {
          if (code === NET_STATE.connected && (isGroup || current.failed)) reload();
        }),
      );
      // The SDK replaces a connection without an event if the network was away only for a moment.
      if (isGroup) mine.listen(window, 'online', reload);
      // Messages sent before the next login never arrive live, so reload the history then.
      mine.add(session.onIMEvent('KICKED_OUT', reload));
      reload();
      return mine.dispose;
    },

    async send(message) {
      const im = readyClient();
      if (!im) throw new Error('IM 未连接');
      const rows = rowsOf([message], im);
      add(rows);
      try {
        const { data } = await im.sendMessage(message);
        const sent = data?.message && rowsOf([data.message], im)[0];
        if (sent) replace(rows[0]?.id, () => sent);
      } catch (error) {
        replace(rows[0]?.id, (row) => ({ ...row, failed: true }));
        throw error;
      }
    },

    async remove(message) {
      const sequence = getIMMessageSequence(message);
      const im = readyClient();
      const failed = (notice: string) => {
        say(notice);
        return false;
      };
      const removed = () => {
        change({ rows: removeDeletedChatMessage(current.rows, message.id) });
        say('已删除');
        return true;
      };
      if (message.failed) {
        deletedFailures.add(message.id);
        return removed();
      }
      const recalls = recall !== undefined && mayRecall();
      if (recalls && !sequence && !message.isMine) return failed('缺少消息序号');
      const forAll = recalls && sequence;
      if (!forAll && !im) return failed('IM 未连接');
      try {
        await (forAll ? recall(sequence) : deleteLocalIMMessage(im as ChatClient, message));
      } catch (error) {
        console.error(`[${tag}] ${forAll ? 'recallMessage' : 'deleteMessage'} 失败:`, error);
        return failed('删除失败');
      }
      return removed();
    },

    async markRead(live = false) {
      try {
        await session.getIM()?.setMessageRead({ conversationID: conversationId });
      } catch (error) {
        console.warn(`[${tag}] ${live ? '标记实时消息已读失败' : '标记已读失败'}:`, error);
      }
    },
  };
}
