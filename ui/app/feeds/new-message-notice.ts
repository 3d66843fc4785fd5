// Builds the tray notification for a message.
import type { NewMessageNotice } from '../../../bridge/payloads.ts';
import { textOf } from '../../kit/record.ts';
import { isControlMessage } from '../../messaging/formats/control-message.ts';
import { channelOfConversation, peerOfConversation } from '../../messaging/formats/conversation-id.ts';
import {
  isSystemMessageAccount,
  parseSystemNotificationPayload,
  SYSTEM_MESSAGE_AVATAR,
  SYSTEM_MESSAGE_NAME,
} from '../../messaging/formats/system-notice.ts';
import { withoutEscapes } from '../../messaging/formats/without-escapes.ts';
import { type IMMessage, TYPES } from '../../messaging/session/sdk.ts';
import { channelPath } from '../../service/guild/channel-path.ts';
import { avatarUrl } from '../../service/pictures/cdn-url.ts';
import type { ChannelContext } from './channel-contexts.ts';

/**
 * Images, files and other types get a fixed label. A text message that is empty once its escapes
 * are removed gets the general label too, so the summary is never empty.
 */
function summaryOf({ type, payload }: IMMessage): string {
  if (type === TYPES.MSG_IMAGE) return '[图片]';
  if (type === TYPES.MSG_FILE) return '[文件]';
  return (type === TYPES.MSG_TEXT && withoutEscapes(textOf(payload?.text))) || '[消息]';
}

/** Undefined unless another user sent the message in a direct chat or a guild channel. */
export function newMessageNotice(
  message: IMMessage,
  me: string,
  context?: ChannelContext,
): NewMessageNotice | undefined {
  const { conversationID, from, fromAccount, nick } = message;
  // The check on an empty own id matters before the login user is known: otherwise a message with
  // an empty sender would count as the user's own.
  if (isControlMessage(message) || (me && from === me)) return undefined;
  const sender = (from || fromAccount || '').trim();
  const said = { conversationID, avatar: avatarUrl(message.avatar), text: summaryOf(message) };

  const userID = peerOfConversation(conversationID);
  if (userID !== undefined) {
    // A message from the system account whose payload can't be parsed is treated as an ordinary
    // direct message.
    const notice = isSystemMessageAccount(sender) && parseSystemNotificationPayload(message.payload?.data);
    return notice
      ? { conversationID, userID, name: SYSTEM_MESSAGE_NAME, avatar: SYSTEM_MESSAGE_AVATAR, text: notice.title }
      : { ...said, userID, name: nick || fromAccount || userID };
  }

  // Other group conversations, such as GROUProom_1, are neither direct chats nor channels and give
  // no notice.
  const channel = channelOfConversation(conversationID);
  if (!channel) return undefined;
  // The name holds the channel here, so the sender moves into the text, as in "阿飞: [图片]". Without
  // a context the name is a general label and there is no click target.
  return {
    ...said,
    userID: sender || undefined,
    name: context?.channelName.trim() || '服务器频道',
    text: `${nick || fromAccount || sender || '成员'}: ${said.text}`,
    targetType: 'channel',
    targetUrl: context && channelPath(context.guildID, channel),
  };
}
