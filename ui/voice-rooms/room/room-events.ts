// Parses the events that the service posts to a room's chat group into chat lines.
import { asNumber, readRecord, textOf, type UnknownRecord } from '../../kit/record.ts';
import type { ChatMessage } from '../../messaging/formats/chat-message.ts';
import { isFromService } from '../../messaging/formats/voice-control.ts';
import { type IMMessage, TYPES } from '../../messaging/session/sdk.ts';

const ROOM_EVENT_TEXTS = new Map([
  ['room.game_started', '游戏开始！'],
  ['room.closed', '房间已关闭'],
  ['room.info_changed', '房间信息已更新'],
  ['room.password_changed', '房间密码已修改'],
]);
/** The text that follows the member's name. */
const MEMBER_EVENT_TEXTS = new Map([
  ['room.member_joined', '来了'],
  ['room.member_left', '离开了'],
  ['room.member_kicked', '被踢出了房间'],
  ['room.owner_transferred', '已成为新房主，成员右键可管理房间秩序'],
  ['room.ready_changed', '取消了准备'],
]);
/**
 * Taken from the keys of both maps, so a new event is accepted as soon as its text is added to one
 * of them.
 */
const ROOM_EVENT_TYPES = new Set([...ROOM_EVENT_TEXTS.keys(), ...MEMBER_EVENT_TEXTS.keys()]);
/** The events that make the room's record stale. */
const CHANGES = new Set([
  'room.member_joined',
  'room.member_left',
  'room.member_kicked',
  'room.owner_transferred',
  'room.info_changed',
  'room.password_changed',
]);

/**
 * For a member event the content stays empty and the event itself travels in roomEvent, which lets
 * roomEventText look up the name later, when the row is drawn.
 */
function toRoomEventLine(event: UnknownRecord): ChatMessage | undefined {
  const type = textOf(event.msg_type);
  if (!ROOM_EVENT_TYPES.has(type)) return undefined;
  // A time that is missing or 0 is replaced by the current time in whole seconds.
  const rawTime = asNumber(event.ts) || Math.floor(Date.now() / 1000);
  // The random part, up to four base-36 characters, tells apart two events of the same type within
  // one second.
  const id = `sys-${type}-${rawTime}-${Math.random().toString(36).slice(2, 6)}`;
  return { id, type: 'system', avatar: '', content: ROOM_EVENT_TEXTS.get(type) ?? '', rawTime, roomEvent: event };
}

/** Any member can post a custom message: only the service's events become lines, but any may trigger a refetch. */
export function readRoomEvents(messages: readonly IMMessage[]): { lines: ChatMessage[]; roomChanged: boolean } {
  const lines: ChatMessage[] = [];
  let roomChanged = false;
  for (const message of messages) {
    // Messages of other types, and payloads that don't hold a record, are skipped without stopping
    // the rest of the batch.
    const event = message.type === TYPES.MSG_CUSTOM ? readRecord(message.payload?.data) : undefined;
    if (!event) continue;
    const type = textOf(event.msg_type);
    // One stale-making event is enough for the whole batch, so several of them still lead to a
    // single refetch.
    roomChanged ||= CHANGES.has(type);
    const line = toRoomEventLine(event);
    if (line && isFromService(message, type)) lines.push(line);
  }
  return { lines, roomChanged };
}

/**
 * A fixed text wins. Otherwise the name comes from the event, then from memberNames, then from a
 * general word: user 7 without a nickname, but listed as 阿飞, gives '阿飞 来了' for a join.
 */
export function roomEventText(line: ChatMessage, memberNames: ReadonlyMap<string, string>): string {
  const { content, roomEvent: event = {} } = line;
  if (content) return content;
  const type = textOf(event.msg_type);
  // A transfer names its subject, the new owner, in fields of its own.
  const [id, name] =
    type === 'room.owner_transferred' ? [event.new_owner_id, event.new_owner_name] : [event.user_id, event.nickname];
  const who = textOf(name) || memberNames.get(textOf(id)) || '某位成员';
  return `${who} ${type === 'room.ready_changed' && event.ready === true ? '已准备' : MEMBER_EVENT_TEXTS.get(type)}`;
}
