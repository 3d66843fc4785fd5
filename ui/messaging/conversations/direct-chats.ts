// The state that a direct chat view keeps across conversations: the draft, and the logs that have unsent messages.
import { serialLane } from '../../kit/flow.ts';
import { createStore, type Store } from '../../kit/store.ts';
import { playSound } from '../../service/preferences/sound.ts';
import {
  appendDirectMessageOriginToCloudData,
  getDirectMessageOrigin,
  rememberDirectMessageOriginFromMessages,
} from '../direct-message-origin-store.ts';
import { type ChatMessage, imMessageToChatMessage } from '../formats/chat-message.ts';
import { getDirectConversationId } from '../formats/conversation-id.ts';
import { isSystemMessageAccount } from '../formats/system-notice.ts';
import { createMessageLog, isUnsent, type MessageLog, type MessageLogOptions } from '../messages/message-log.ts';
import { replyData } from '../messages/message-summary.ts';
import { SEND_CALLS, type SendKind } from '../messages/send-calls.ts';
import { imSession } from '../session/im.ts';
import { type IMMessage, TYPES } from '../session/sdk.ts';
import { releaseMessagePolicy, reserveMessagePolicy } from './message-policy.ts';

const FAILURES = { text: '发送失败，请检查网络后重试', image: '图片发送失败，请重试', file: '文件发送失败，请重试' };

/** What the composer held when a text was sent. */
interface Composed {
  /** The line to restore if it is refused; empty for a quick message. */
  text: string;
  answered?: ChatMessage;
}

export interface DirectChats {
  /** One draft shared by all conversations, so that switching never loses it. */
  readonly draft: Store<string>;
  /** The reply target; cleared when its conversation is left. */
  readonly reply: Store<ChatMessage | undefined>;
  logOf(peerId: string): MessageLog;
  /** Shows a conversation, and follows it until the returned function is called. */
  open(log: MessageLog): () => void;
  /**
   * Sends the given text, or else the draft. That is empty at once, and gets the text back if the message is refused. No
   * send rejects: errors are shown, even if the user has switched conversations.
   */
  sendText(peerId: string, given?: string): Promise<void>;
  sendImage(peerId: string, file: File): Promise<void>;
  sendFile(peerId: string, file: File): Promise<void>;
}

export function createDirectChats(session: NonNullable<MessageLogOptions['session']> = imSession): DirectChats {
  const logs = new Map<string, MessageLog>();
  /** What was refused and has no row, in order, by conversation id; kept until that conversation is shown. */
  const refusals = new Map<string, Composed[]>();
  /** Reservations wait for each other, so that the messages stay in order. */
  const reserving = serialLane();
  let shown: MessageLog | undefined;
  const draft = createStore('');
  const reply = createStore<ChatMessage | undefined>(undefined);

  function createLog(peerId: string): MessageLog {
    const isSystem = isSystemMessageAccount(peerId);
    const remember = (messages: IMMessage[]) =>
      rememberDirectMessageOriginFromMessages(session.getIM()?.getLoginUser() ?? '', peerId, messages);
    const log = createMessageLog({
      conversationId: getDirectConversationId(peerId),
      tag: 'ChatConversation',
      session,
      // New notices show when their conversation is opened again.
      convert: (message, viewerId, live) => (isSystem && live ? undefined : imMessageToChatMessage(message, viewerId)),
      onHistory(messages) {
        remember(messages);
        void log.markRead();
      },
      onReceived: remember,
    });
    return log;
  }

  function logOf(peerId: string): MessageLog {
    const log = logs.get(getDirectConversationId(peerId)) ?? createLog(peerId);
    logs.set(log.conversationId, log);
    return log;
  }

  /** Refused texts return to the draft in order, before what was typed since. */
  function restoreRefused() {
    const id = shown?.conversationId ?? '';
    for (const { text, answered } of refusals.get(id)?.toReversed() ?? []) {
      draft.set((now) => text + now);
      reply.set((target) => target ?? answered);
    }
    refusals.delete(id);
  }

  function letGo(log: MessageLog) {
    if (log !== shown && !log.get().rows.some(isUnsent)) logs.delete(log.conversationId);
  }

  async function send(peerId: string, kind: SendKind, payload: { text: string } | { file: File }, composed?: Composed) {
    if (!session.isIMReady()) return;
    const id = getDirectConversationId(peerId);
    const { create, call } = SEND_CALLS[kind];
    let reservation = '';
    let message: IMMessage | undefined;
    try {
      reservation = await reserving(() => {
        // Texts return together with the refused one that they follow, so that they stay in order.
        if (composed && refusals.has(id)) throw new Error('上一条消息未发出');
        return reserveMessagePolicy(peerId);
      });
      const im = session.isIMReady() ? session.getIM() : undefined;
      if (!im) throw new Error('IM 未连接');
      const cloudCustomData = appendDirectMessageOriginToCloudData(
        composed?.answered && replyData(composed.answered),
        getDirectMessageOrigin(im.getLoginUser(), peerId),
      );
      message = im[create]({
        to: peerId,
        conversationType: TYPES.CONV_C2C,
        payload,
        ...(cloudCustomData && { cloudCustomData }),
      });
      await logOf(peerId).send(message);
      playSound('message-sent');
    } catch (error) {
      console.error(`[ChatConversation] ${call} 失败:`, error);
      releaseMessagePolicy(peerId, reservation).catch(() => {});
      shown?.say(FAILURES[kind]);
      if (!message && composed) {
        refusals.set(id, [...(refusals.get(id) ?? []), composed]);
        // Behind the texts that now fail with this one.
        await reserving(restoreRefused);
      }
    } finally {
      letGo(logOf(peerId));
    }
  }

  return {
    draft,
    reply,
    logOf,

    open(log) {
      // A view that was hidden reopens with its previous log.
      logs.set(log.conversationId, log);
      shown = log;
      const close = log.open();
      restoreRefused();
      return () => {
        close();
        reply.set(undefined);
        if (shown === log) shown = undefined;
        letGo(log);
      };
    },

    async sendText(peerId, given) {
      const text = (given ?? draft.get()).trim();
      if (!text || !session.isIMReady()) return;
      const composed = { text: given ? '' : `${text}\n`, answered: reply.get() };
      if (!given) draft.set('');
      reply.set(undefined);
      await send(peerId, 'text', { text }, composed);
    },
    sendImage: (peerId, file) => send(peerId, 'image', { file }),
    sendFile: (peerId, file) => send(peerId, 'file', { file }),
  };
}
