// Reads the SDK's unread counts minus control messages, which the SDK counts but no view shows.
import { isControlMessage } from './formats/control-message.ts';
import { isVoiceBroadcast } from './formats/conversation-id.ts';
import type { ChatClient, Conversation, IMMessage } from './session/sdk.ts';

/** The conversations from a `getConversationList` response, which is a list or a record containing one. */
export function conversationsOf(answer: { data: unknown }): Conversation[] {
  const { data } = answer;
  const list = Array.isArray(data) ? data : (data as { conversationList?: unknown } | undefined)?.conversationList;
  return Array.isArray(list) ? list.filter((one) => typeof one?.conversationID === 'string') : [];
}

export function unreadOf({ unreadCount }: Conversation): number {
  const count = Number(unreadCount);
  return Number.isFinite(count) && count > 0 ? count : 0;
}

/** The SDK marks the received messages that it doesn't count with these undeclared fields. */
const isCountedBySdk = (message: IMMessage & { _isExcludedFromUnreadCount?: boolean; _onlineOnlyFlag?: boolean }) =>
  message.flow !== 'out' && !message._isExcludedFromUnreadCount && !message._onlineOnlyFlag;

interface UnreadReader {
  /** Must be called with every live message. */
  note(messages: IMMessage[]): void;
  /** The conversations with unread messages, counting only visible messages. */
  read(im: ChatClient): Promise<Conversation[]>;
}

export function createUnreadReader(): UnreadReader {
  /** The number of unread control messages, by conversation id. */
  const hidden = new Map<string, number>();
  const add = (id: string, count: number) => hidden.set(id, Math.max(0, (hidden.get(id) ?? 0) + count));

  return {
    note(messages) {
      for (const message of messages) {
        const { conversationID: id } = message;
        if (isCountedBySdk(message) && !isVoiceBroadcast(id) && isControlMessage(message)) add(id, 1);
      }
    },

    async read(im) {
      const notedBefore = new Map(hidden);
      const conversations = conversationsOf(await im.getConversationList());
      return conversations.flatMap((conversation) => {
        const { conversationID: id } = conversation;
        const counted = unreadOf(conversation);
        // Fewer unread than were noted: the conversation was marked read since.
        const excess = (notedBefore.get(id) ?? 0) - counted;
        if (excess > 0) add(id, -excess);
        const unreadCount = counted - (hidden.get(id) ?? 0);
        return unreadCount > 0 && !isVoiceBroadcast(id) ? { ...conversation, unreadCount } : [];
      });
    },
  };
}
