/*
 * Shows a voice channel's chat in a side panel, with the message list above the composer. Both
 * work on the `chat` object handed in, so the panel can close and reopen without owning the
 * conversation.
 */
import { memo } from 'react';
import { ChannelComposer } from '../../messaging/group/channel-composer.tsx';
import { ChannelMessages, type ChannelMessagesProps } from '../../messaging/group/channel-messages.tsx';
import { ChatSidePanel, compactInvites, EmptyVoiceChat } from '../panels/chat-side-panel.tsx';

interface VoiceChatPanelProps
  extends Pick<ChannelMessagesProps, 'chat' | 'guildId' | 'channelId' | 'channelName' | 'canManageMessages'> {
  /** The chat is loaded only while the user is connected to the channel. */
  connectedHere: boolean;
  onClose: () => void;
}

/**
 * The memo skips a render only if each prop keeps its identity, `chat` and `onClose` included.
 */
export const VoiceChatPanel = memo(function VoiceChatPanel({
  connectedHere,
  onClose,
  ...channel
}: VoiceChatPanelProps) {
  // Without a connection nothing is being loaded, so the empty state replaces the loading display.
  return (
    <ChatSidePanel onClose={onClose}>
      <ChannelMessages
        {...channel}
        reportSource="voice_channel_message"
        bubble={compactInvites}
        empty={<EmptyVoiceChat />}
        whileLoading={connectedHere ? undefined : <EmptyVoiceChat />}
      />
      <ChannelComposer chat={channel.chat} channelName={channel.channelName} />
    </ChatSidePanel>
  );
});
