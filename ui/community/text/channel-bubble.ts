/*
 * Turns a chat message into the props that a text channel sets on the message bubble. The senders
 * and the day are bound first; the function that results copies each message with its display name
 * and formatted time, leaving the original untouched.
 */
import { longDate, monthAndDay } from '../../kit/display/time-text.ts';
import { type ChatMessage, timeOfDay } from '../../messaging/formats/chat-message.ts';
import type { MessageBubbleProps } from '../../messaging/messages/message-bubble.tsx';
import { type ChannelSenders, displayName } from './senders.ts';

/** "08:05" today, "3月7日 08:05" earlier this year, "2024年3月7日 08:05" before. */
export function formatChannelMessageTime(
  { rawTime, timestamp = '' }: Pick<ChatMessage, 'rawTime' | 'timestamp'>,
  now = new Date(),
): string {
  const sent = new Date((rawTime ?? 0) * 1000);
  // A missing or zero time, or one outside the range of Date, falls back to the message's own
  // text.
  if (!rawTime || Number.isNaN(sent.getTime())) return timestamp;
  // Local calendar days count, not elapsed hours: at 00:01 a message from 23:59 already gets a
  // date.
  if (sent.toDateString() === now.toDateString()) return timeOfDay(rawTime);
  const day = sent.getFullYear() === now.getFullYear() ? monthAndDay(sent) : longDate(sent);
  return `${day} ${timeOfDay(rawTime)}`;
}

/** How a text channel draws a message. */
export const channelBubble =
  (senders: ChannelSenders, today: Date) =>
  (message: ChatMessage): Partial<MessageBubbleProps> => ({
    message: {
      ...message,
      author: displayName(message, senders.names),
      timestamp: formatChannelMessageTime(message, today),
    },
    continuationTimestamp: message.timestamp,
    meritLevelName: senders.meritOf(message),
    typography: 'channel',
  });
