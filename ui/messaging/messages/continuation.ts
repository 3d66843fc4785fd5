// Groups consecutive messages under one author header.
import type { ChatMessage } from '../formats/chat-message.ts';

/**
 * A system notification is not listed, so it neither continues a group nor lets the next message
 * continue it.
 */
const CONTINUATION_MESSAGE_TYPES: readonly ChatMessage['type'][] = ['text', 'image', 'invite', 'invite_link', 'file'];
const LONGEST_PAUSE = 300;

/**
 * The prefixes keep an id from matching an author name with the same text. A blank id falls back
 * to the author.
 */
function chatSenderKey({ senderUserId, author }: ChatMessage): string | undefined {
  if (senderUserId?.trim()) return `id:${senderUserId.trim()}`;
  return author?.trim() ? `author:${author.trim()}` : undefined;
}

const dayOf = (seconds: number) => new Date(seconds * 1000).toDateString();

/** True for the same sender within five minutes and on the same day. */
export function isContinuationMessage(previous: ChatMessage | undefined, message: ChatMessage): boolean {
  if (!previous?.rawTime || !message.rawTime) return false;
  if (![previous, message].every(({ type }) => CONTINUATION_MESSAGE_TYPES.includes(type))) return false;
  const sender = chatSenderKey(previous);
  // Negative when messages are out of order, which starts a new group. A pause of 300 seconds
  // still continues, 301 does not.
  const pause = message.rawTime - previous.rawTime;
  return (
    sender !== undefined &&
    sender === chatSenderKey(message) &&
    pause >= 0 &&
    pause <= LONGEST_PAUSE &&
    dayOf(previous.rawTime) === dayOf(message.rawTime)
  );
}
