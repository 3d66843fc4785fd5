import { useEffect } from 'react';
import { useStore } from '../../kit/store.ts';
import { canShowDeleteMessage } from '../formats/message-rows.ts';
import { MessageList, type MessageListProps } from '../messages/message-list.tsx';
import type { GroupChat } from './group-chat.ts';

export interface ChannelMessagesProps
  extends Omit<MessageListProps, 'log' | 'onReply' | 'replyingTo' | 'mayDelete' | 'reportContext'> {
  chat: GroupChat;
  guildId: string;
  channelId: string;
  channelName: string;
  canManageMessages: boolean;
  /** The screen name that is sent with a message report. */
  reportSource: string;
}

/** A channel's message list with reply, copy, report and delete. Marks the messages read while mounted. */
export function ChannelMessages(props: ChannelMessagesProps) {
  const { chat, guildId, channelId, channelName, canManageMessages, reportSource, ...list } = props;
  const reply = useStore(chat.reply);
  useEffect(() => chat.watch(), [chat]);
  return (
    <MessageList
      {...list}
      log={chat.log}
      onReply={chat.reply.set}
      replyingTo={reply?.id}
      mayDelete={(message) => canShowDeleteMessage(message, canManageMessages)}
      reportContext={{ source: reportSource, guild_id: guildId, channel_id: channelId, channel_name: channelName }}
    />
  );
}
