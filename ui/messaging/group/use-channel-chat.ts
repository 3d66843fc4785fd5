import { useEffect, useMemo, useState } from 'react';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { createStore } from '../../kit/store.ts';
import { answerOf } from '../../service/client.ts';
import { postApiGuildsByIdChannelsByCidMessagesRecall } from '../../service/operations/guilds.ts';
import { imMessageToChatMessage } from '../formats/chat-message.ts';
import { getChannelGroupId } from '../formats/conversation-id.ts';
import type { IMMessage } from '../session/sdk.ts';
import { createGroupChat, type GroupChat, type GroupChatOptions } from './group-chat.ts';

interface ChannelChatOptions
  extends Pick<GroupChatOptions, 'tag' | 'cue' | 'triesTwice' | 'undatedStart' | 'onReceived'> {
  guildId: string;
  channelId: string;
  channelName: string;
  /** Allows deleting any message; deleting then recalls it for all members. */
  canManageMessages: boolean;
  /** While false the chat is empty and joins nothing. */
  enabled?: boolean;
  /** Display names of senders in this channel, by user id. */
  names?: ReadonlyMap<string, string>;
}

/**
 * The chat of a guild channel. It is recreated when the channel, its name or `enabled` changes; only the draft is kept.
 * Render it with `ChannelMessages` and `ChannelComposer`.
 */
export function useChannelChat(options: ChannelChatOptions): GroupChat {
  const { guildId, channelId, channelName, tag, cue, triesTwice, undatedStart, enabled = true } = options;
  const [draft] = useState(() => createStore(''));
  const mayRecall = useStable(() => options.canManageMessages && guildId !== '');
  const onReceived = useStable((messages: IMMessage[]) => options.onReceived?.(messages));
  const convert = useStable((message: IMMessage, viewerId: string) =>
    imMessageToChatMessage(message, viewerId, options.names),
  );

  const chat = useMemo(
    () =>
      createGroupChat({
        groupId: getChannelGroupId(channelId),
        createAs: enabled ? channelName : undefined,
        recall: (msg_seq) =>
          answerOf(
            postApiGuildsByIdChannelsByCidMessagesRecall({ path: { id: guildId, cid: channelId }, body: { msg_seq } }),
          ),
        tag,
        cue,
        triesTwice,
        undatedStart,
        draft,
        mayRecall,
        onReceived,
        convert,
      }),
    [
      guildId,
      channelId,
      channelName,
      enabled,
      tag,
      cue,
      triesTwice,
      undatedStart,
      draft,
      mayRecall,
      onReceived,
      convert,
    ],
  );
  useEffect(() => (enabled ? chat.open() : undefined), [chat, enabled]);
  return chat;
}
