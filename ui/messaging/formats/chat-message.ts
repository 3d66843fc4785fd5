// The message model that every chat view renders, converted from a chat SDK message.

import { hourAndMinute, longDate } from '../../kit/display/time-text.ts';
import { asNumber, asText, readRecord, recordsOf, type UnknownRecord } from '../../kit/record.ts';
import { buildInviteLink, extractGuildInviteCode } from '../../service/guild/guild-invite.ts';
import { avatarUrl } from '../../service/pictures/cdn-url.ts';
import { type IMMessage, TYPES } from '../session/sdk.ts';
import { isControlMessage } from './control-message.ts';
import {
  isSystemMessageAccount,
  parseSystemNotificationPayload,
  SYSTEM_MESSAGE_AVATAR,
  SYSTEM_MESSAGE_NAME,
} from './system-notice.ts';

/**
 * "invite" is a legacy type, shown only as an expired invite; "date" is the separator before the first message of a
 * day; "system" is a room event.
 */
export const CHAT_MESSAGE_TYPES = [
  'text',
  'image',
  'file',
  'invite',
  'invite_link',
  'system_notification',
  'date',
  'system',
] as const;

/**
 * One flat shape for all row types; `type` decides which of the optional fields are filled.
 */
export interface ChatMessage {
  /**
   * Date rows use an id made from their day, which lets them be found again when the list is
   * rebuilt.
   */
  id: string;
  type: (typeof CHAT_MESSAGE_TYPES)[number];
  avatar: string;
  /** The sender's display name. */
  author?: string;
  senderUserId?: string;
  /** Local time of sending, as "09:05". */
  timestamp?: string;
  /** Time of sending in epoch seconds. */
  rawTime?: number;
  isMine?: boolean;
  /** The viewer's own message failed to send. */
  failed?: boolean;
  /**
   * Absent on date rows, which have no SDK message behind them.
   */
  rawIMMessage?: IMMessage;
  /** The text, or a date row's label. */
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
  /** Formatted, such as "1.5k". */
  fileSize?: string;
  fileUrl?: string;
  systemNotificationId?: number;
  systemTitle?: string;
  systemContent?: string;
  systemImageUrl?: string;
  systemActionText?: string;
  systemLinkUrl?: string;
  systemZovoUrl?: string;
  /** The payload behind a "system" line. */
  roomEvent?: UnknownRecord;
}

/**
 * `Date` counts in milliseconds, the SDK in seconds.
 */
export const timeOfDay = (seconds: number): string => hourAndMinute(new Date(seconds * 1000));

/**
 * Undefined for recalled, deleted, control and unknown messages. `names` overrides sender names, for example with guild
 * nicknames.
 */
export function imMessageToChatMessage(
  message: IMMessage,
  viewerId: string,
  names?: ReadonlyMap<string, string>,
): ChatMessage | undefined {
  // Tested before the content is converted, because a control message that is custom data would
  // otherwise be shown as raw text.
  if (message.isRevoked || message.isDeleted || isControlMessage(message)) return undefined;
  const content = contentOf(message);
  if (!content) return undefined;
  const sender = message.from || '';
  // The order of the spreads matters. The content comes last, so that a system notice replaces the
  // sender's avatar and author with its own.
  return {
    id: message.ID || String(Date.now()),
    avatar: avatarUrl(message.avatar),
    author: names?.get(sender) || message.nick || message.fromAccount || sender,
    senderUserId: sender || undefined,
    timestamp: message.time ? timeOfDay(message.time) : undefined,
    rawTime: message.time || undefined,
    isMine: sender === viewerId,
    ...(message.status === 'fail' && { failed: true }),
    rawIMMessage: message,
    ...(message.cloudCustomData && replyOf(message.cloudCustomData)),
    ...content,
  };
}

function replyOf(customData: unknown): Partial<ChatMessage> | undefined {
  const { replyToId, replyToAuthor, replyToContent } = readRecord(customData) ?? {};
  // Without the id of the quoted message the author and text are dropped too, and the row isn't a
  // reply.
  if (typeof replyToId !== 'string' || !replyToId) return undefined;
  return { replyToId, replyToAuthor: asText(replyToAuthor), replyToContent: asText(replyToContent) };
}

type Content = Pick<ChatMessage, 'type'> & Partial<ChatMessage>;

/**
 * A type without a case gives undefined, and the caller then drops the message.
 */
function contentOf(message: IMMessage): Content | undefined {
  const payload: UnknownRecord = message.payload ?? {};
  switch (message.type) {
    case TYPES.MSG_TEXT:
      return textContent(asText(payload.text) ?? '', message);
    case TYPES.MSG_IMAGE:
      return { type: 'image', imageUrl: largestImage(payload.imageInfoArray) };
    case TYPES.MSG_FILE: {
      // 1536 bytes become "1.5k". A missing size gives NaN, which fails the comparison below just
      // as zero does, so the text is empty.
      const size = Number(payload.fileSize);
      return {
        type: 'file',
        fileName: asText(payload.fileName) ?? '',
        fileSize: size > 0 ? `${(size / 1024).toFixed(1)}k` : '',
        fileUrl: asText(payload.fileUrl) ?? '',
      };
    }
    case TYPES.MSG_CUSTOM:
      return customContent(payload.data, message);
  }
}

function textContent(text: string, { conversationType, conversationID }: IMMessage): Content {
  // Either sign is enough, since a message may lack the conversation type.
  const inGroup = conversationType === TYPES.CONV_GROUP || conversationID?.startsWith('GROUP');
  const code = inGroup && extractGuildInviteCode(text);
  // The link is rebuilt from the code, so spaces, letter case and scheme of the sent text don't
  // matter.
  return code
    ? { type: 'invite_link', inviteTitle: '服务器邀请', inviteLink: buildInviteLink(code) }
    : { type: 'text', content: text };
}

function largestImage(images: unknown): string {
  const entries = recordsOf(images);
  // An image without a size counts as 0, so it can still be chosen when no entry has one.
  const sizeOf = ({ size }: UnknownRecord) => asNumber(size) ?? 0;
  // For sizes 0, 30 and 30 this is 30, and the first entry with 30 is used. With no entries it is
  // -Infinity, nothing matches and the address is empty.
  const largest = Math.max(...entries.map(sizeOf));
  return asText(entries.find((entry) => sizeOf(entry) === largest)?.url) ?? '';
}

function customContent(data: unknown, message: IMMessage): Content {
  // The sender is tested first, so an ordinary user who sends the same payload gets a plain text
  // row.
  const notice = isSystemMessageAccount(message.from) && parseSystemNotificationPayload(data);
  if (notice) {
    return {
      type: 'system_notification',
      avatar: SYSTEM_MESSAGE_AVATAR,
      author: SYSTEM_MESSAGE_NAME,
      systemNotificationId: notice.notification_id,
      systemTitle: notice.title,
      systemContent: notice.content,
      systemImageUrl: notice.image_url,
      systemActionText: notice.action_text,
      systemLinkUrl: notice.link_url,
      systemZovoUrl: notice.zovo_url,
    };
  }
  // Data that can't be read as a record becomes an empty one and ends up in the text fallback.
  const record = readRecord(data) ?? {};
  if (record.msg_type === 'invite_link') {
    // `??` replaces only missing fields: an empty server name stays empty.
    return {
      type: 'invite_link',
      inviteTitle: asText(record.invite_title) ?? '邀请你进入频道',
      serverName: asText(record.server_name) ?? 'ZOVO 服务器',
      serverType: asText(record.server_type) ?? '频道邀请',
      inviteLink: asText(record.invite_link),
    };
  }
  // Prefers the text field, even an empty one, then the raw data, and uses the placeholder if that
  // is empty as well.
  return { type: 'text', content: asText(record.text) ?? (asText(data) || '[自定义消息]') };
}

/**
 * Built from local date parts, so 5 January 2020 gives "2020-1-5" in the viewer's time zone.
 */
const dayKey = (date: Date) => `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`;

export function formatDateSeparator(date: Date, today = new Date()): string {
  // The constructor rolls day 0 back to the last day of the previous month. Subtracting 24 hours
  // could miss the day when the clocks change.
  const yesterday = new Date(today.getFullYear(), today.getMonth(), today.getDate() - 1);
  if (dayKey(date) === dayKey(today)) return '今天';
  if (dayKey(date) === dayKey(yesterday)) return '昨天';
  return longDate(date);
}

/** The same messages with a day row before the first one of each local day. */
export function insertDateSeparators(messages: readonly ChatMessage[]): ChatMessage[] {
  const rows: ChatMessage[] = [];
  // Reuse unchanged date rows, so that a long list doesn't re-render.
  const known = new Map(messages.flatMap((row) => (row.type === 'date' ? [[row.id, row]] : [])));
  // The day of the latest date row, from `begin` up to but not including `end`. It starts empty,
  // so the first message with a time gets a row.
  let [begin, end] = [0, 0];
  for (const message of messages) {
    // Old date rows are dropped and made anew, so a day whose messages are gone loses its row.
    if (message.type === 'date') continue;
    const time = (message.rawTime ?? 0) * 1000;
    // A message without a time adds no row and stays under the day before it.
    if (time && (time < begin || time >= end)) {
      const date = new Date(time);
      // `setHours` also moves `date` itself to local midnight, which the next line relies on.
      begin = date.setHours(0, 0, 0, 0);
      // Adding a calendar day instead of 24 hours keeps the limit right on days of 23 or 25 hours
      // and at the end of a month.
      end = new Date(begin).setDate(date.getDate() + 1);
      const id = `date-${dayKey(date)}`;
      const content = formatDateSeparator(date);
      const before = known.get(id);
      // The label is compared because it can change under the same id: today's row becomes
      // yesterday's after midnight.
      rows.push(before?.content === content ? before : { id, type: 'date', avatar: '', content });
    }
    rows.push(message);
  }
  return rows;
}
