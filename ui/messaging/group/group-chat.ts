// A group chat, as used by text channels, voice channels and team-up rooms.
import { createStore, type Observable, type Store } from '../../kit/store.ts';
import { playSound } from '../../service/preferences/sound.ts';
import type { ChatMessage } from '../formats/chat-message.ts';
import { createMessageLog, type MessageLog, type MessageLogOptions } from '../messages/message-log.ts';
import { replyData } from '../messages/message-summary.ts';
import { SEND_CALLS, type SendKind } from '../messages/send-calls.ts';
import { imSession } from '../session/im.ts';
import { TYPES } from '../session/sdk.ts';
import { activateIMConversation } from '../unread-store.ts';
import { type JoinGroupOptions, joinGroup } from './join-group.ts';

const FAILURES = { text: '发送失败', image: '图片发送失败', file: '文件发送失败' };

export interface GroupChatOptions
  extends JoinGroupOptions,
    Pick<
      MessageLogOptions,
      'cue' | 'keepsRows' | 'undatedStart' | 'convert' | 'onReceived' | 'recall' | 'mayRecall' | 'session' | 'clock'
    > {
  /** An external draft store that outlives the chat; by default the chat has its own. */
  draft?: Store<string>;
  /** A failed send shows no notice, only its marked row. */
  casual?: boolean;
}

export interface GroupChat {
  readonly log: MessageLog;
  readonly draft: Store<string>;
  /** The reply target. */
  readonly reply: Store<ChatMessage | undefined>;
  /** True if rows arrived while the chat wasn't visible. */
  readonly unread: Observable<boolean>;
  /** Joins the group, reads its history and follows it until the returned function is called. */
  open(): () => void;
  /** Marks the chat as visible, so that its rows count as read, until the returned function is called. */
  watch(): () => void;
  /** Adds local rows, such as room events. They count as unread and play no sound. */
  add(rows: ChatMessage[]): void;
  /** Sends the given text, or else the draft. A send that can't start keeps the draft. Never rejects. */
  sendText(given?: string): Promise<void>;
  sendImage(file: File): Promise<void>;
  sendFile(file: File): Promise<void>;
}

export function createGroupChat(options: GroupChatOptions): GroupChat {
  const { groupId, tag, casual = false, session = imSession, draft = createStore('') } = options;
  const reply = createStore<ChatMessage | undefined>(undefined);
  const unread = createStore(false);
  let watchers = 0;

  const readyClient = () => (session.isIMReady() ? session.getIM() : undefined);
  const noteUnread = () => unread.set(watchers === 0);

  const log = createMessageLog({
    ...options,
    conversationId: `GROUP${groupId}`,
    days: true,
    async enter(isOver) {
      const im = readyClient();
      if (im) await joinGroup(im, options, isOver);
    },
    onNewRows: noteUnread,
    onHistory() {
      if (watchers > 0) void log.markRead();
    },
    onReceived(messages) {
      if (watchers > 0) void log.markRead(true);
      for (const message of messages) {
        const isTip = message.type === TYPES.MSG_GRP_TIP || message.type === TYPES.MSG_GRP_SYS_NOTICE;
        if (isTip) console.info(`[${tag}] 系统消息:`, message.payload);
      }
      options.onReceived?.(messages);
    },
  });

  async function send(kind: SendKind, content: { payload: object; cloudCustomData?: string }, onTaken?: () => void) {
    const im = readyClient();
    if (!im) return;
    const { create, call } = SEND_CALLS[kind];
    try {
      const message = im[create]({ to: groupId, conversationType: TYPES.CONV_GROUP, ...content });
      onTaken?.();
      await log.send(message);
      if (kind === 'text') playSound('message-sent');
    } catch (error) {
      console.error(`[${tag}] ${call} 失败:`, error);
      if (!casual) log.say(FAILURES[kind]);
    }
  }

  return {
    log,
    draft,
    reply,
    unread,

    open() {
      const release = activateIMConversation(log.conversationId);
      const close = log.open();
      return () => {
        close();
        release();
      };
    },

    watch() {
      watchers += 1;
      unread.set(false);
      // A pending history load marks the conversation read itself, once the group is joined.
      const { loading, failed } = log.get();
      if (!loading && !failed && readyClient()) void log.markRead();
      return () => {
        watchers -= 1;
      };
    },

    add(rows) {
      log.add(rows);
      noteUnread();
    },

    async sendText(given) {
      const text = (given ?? draft.get()).trim();
      if (!text) return;
      const answered = reply.get();
      await send('text', { payload: { text }, ...(answered && { cloudCustomData: replyData(answered) }) }, () => {
        if (given === undefined) draft.set('');
        reply.set(undefined);
      });
    },
    sendImage: (file) => send('image', { payload: { file } }),
    sendFile: (file) => send('file', { payload: { file } }),
  };
}
