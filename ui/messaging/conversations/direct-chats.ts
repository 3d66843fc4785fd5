// The state that a direct chat view keeps across conversations: the draft, and the logs that have unsent messages.
import { createStore, type Store } from '../../kit/store.ts';
import { playSound } from '../../service/preferences/sound.ts';
import { rememberDirectMessageOriginFromMessages } from '../direct-message-origin-store.ts';
import { type ChatMessage, imMessageToChatMessage } from '../formats/chat-message.ts';
import { getDirectConversationId } from '../formats/conversation-id.ts';
import { isSystemMessageAccount } from '../formats/system-notice.ts';
import { createMessageLog, isUnsent, type MessageLog, type MessageLogOptions } from '../messages/message-log.ts';
import { SEND_CALLS, type SendKind } from '../messages/send-calls.ts';
import { imSession } from '../session/im.ts';
import { type IMMessage, TYPES } from '../session/sdk.ts';
import { releaseMessagePolicy, reserveMessagePolicy } from './message-policy.ts';

const FAILURES = { text: '发送失败，请检查网络后重试', image: '图片发送失败，请重试', file: '文件发送失败，请重试' };

export interface Outgoing {
  kind: SendKind;
  payload: { text: string } | { file: File };
  /** Custom data of the message: the reply target and the conversation's origin. */
  customData?: string;
  /** Called when sending starts, so that the composer can be cleared. */
  onTaken?: () => void;
  /** Called if the message was refused and has no row; deferred until its conversation is shown. */
  onRefused?: () => void;
}

export interface DirectChats {
  /** One draft shared by all conversations, so that switching never loses it. */
  readonly draft: Store<string>;
  /** The reply target; cleared when its conversation is left. */
  readonly reply: Store<ChatMessage | undefined>;
  logOf(peerId: string): MessageLog;
  /** Shows a conversation, and follows it until the returned function is called. */
  open(log: MessageLog): () => void;
  /** Ignored while another send is pending. Errors are shown even if the user has switched conversations. */
  send(peerId: string, outgoing: Outgoing): Promise<void>;
}

export function createDirectChats(session: NonNullable<MessageLogOptions['session']> = imSession): DirectChats {
  const logs = new Map<string, MessageLog>();
  /** Refusal callbacks waiting for their conversation to be shown again, by conversation id. */
  const refusals = new Map<string, () => void>();
  let shown: MessageLog | undefined;
  let sending = false;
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

  function tellRefusal() {
    const id = shown?.conversationId ?? '';
    refusals.get(id)?.();
    refusals.delete(id);
  }

  function letGo(log: MessageLog) {
    if (log !== shown && !log.get().rows.some(isUnsent)) logs.delete(log.conversationId);
  }

  return {
    draft: createStore(''),
    reply,
    logOf,

    open(log) {
      // A view that was hidden reopens with its previous log.
      logs.set(log.conversationId, log);
      shown = log;
      const close = log.open();
      tellRefusal();
      return () => {
        close();
        reply.set(undefined);
        if (shown === log) shown = undefined;
        letGo(log);
      };
    },

    async send(peerId, { kind, payload, customData, onTaken, onRefused }) {
      if (sending || !session.isIMReady()) return;
      const { create, call } = SEND_CALLS[kind];
      let reservation = '';
      let message: IMMessage | undefined;
      sending = true;
      onTaken?.();
      try {
        reservation = await reserveMessagePolicy(peerId);
        const im = session.isIMReady() ? session.getIM() : undefined;
        if (!im) throw new Error('IM 未连接');
        message = im[create]({
          to: peerId,
          conversationType: TYPES.CONV_C2C,
          payload,
          ...(customData && { cloudCustomData: customData }),
        });
        await logOf(peerId).send(message);
        playSound('message-sent');
      } catch (error) {
        console.error(`[ChatConversation] ${call} 失败:`, error);
        releaseMessagePolicy(peerId, reservation).catch(() => {});
        if (!message && onRefused) refusals.set(getDirectConversationId(peerId), onRefused);
        tellRefusal();
        shown?.say(FAILURES[kind]);
      } finally {
        sending = false;
        letGo(logOf(peerId));
      }
    },
  };
}
