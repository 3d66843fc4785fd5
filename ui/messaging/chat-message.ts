// The record that every chat surface draws, made from a message of the chat SDK.
import type { IMMessage } from './sdk.ts';

/** "invite" is an older kind, shown only as an expired invite; "date" is the row before the first message of a day. */
export const CHAT_MESSAGE_TYPES = [
  'text',
  'image',
  'file',
  'invite',
  'invite_link',
  'system_notification',
  'date',
] as const;

export interface ChatMessage {
  id: string;
  type: (typeof CHAT_MESSAGE_TYPES)[number];
  avatar: string;
  /** Shown name of the sender. */
  author?: string;
  senderUserId?: string;
  /** Local time of sending, as "09:05". */
  timestamp?: string;
  /** Time of sending in epoch seconds. */
  rawTime?: number;
  isMine?: boolean;
  rawIMMessage?: IMMessage;
  /** The text; of a day row its label. */
  content?: string;
  replyToId?: string;
  replyToAuthor?: string;
  replyToContent?: string;
  inviteTitle?: string;
  inviteLink?: string;
  serverName?: string;
  serverType?: string;
  inviteStatus?: string;
  inviteSubtext?: string;
  imageUrl?: string;
  fileName?: string;
  /** As "1.5k". */
  fileSize?: string;
  fileUrl?: string;
  systemNotificationId?: number;
  systemTitle?: string;
  systemContent?: string;
  systemImageUrl?: string;
  systemActionText?: string;
  systemLinkUrl?: string;
  systemZovoUrl?: string;
}

const dayKey = (date: Date) => `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`;

export function formatDateSeparator(date: Date): string {
  const today = new Date();
  const yesterday = new Date(today.getFullYear(), today.getMonth(), today.getDate() - 1);
  if (dayKey(date) === dayKey(today)) return '今天';
  if (dayKey(date) === dayKey(yesterday)) return '昨天';
  return `${date.getFullYear()}年${date.getMonth() + 1}月${date.getDate()}日`;
}

/** The same messages with a day row before the first one of each local day; day rows that were there are made anew. */
export function insertDateSeparators(messages: readonly ChatMessage[]): ChatMessage[] {
  const rows: ChatMessage[] = [];
  let day: string | undefined;
  for (const message of messages) {
    if (message.type === 'date') continue;
    if (message.rawTime) {
      const date = new Date(message.rawTime * 1000);
      const key = dayKey(date);
      if (key !== day) rows.push({ id: `date-${key}`, type: 'date', avatar: '', content: formatDateSeparator(date) });
      day = key;
    }
    rows.push(message);
  }
  return rows;
}
