/*
 * Draws a guild's text channel: a header above two columns, the conversation and at most one side
 * panel. `TextChannel` holds which panel is open, and both the header and the search's close
 * action change that state. `Conversation` loads the chat once and hands the same object to the
 * message list and the composer, and its log to the search. It is keyed by the channel id, so a
 * switch of channel remounts it with everything it holds.
 */
import { useInfiniteQuery } from '@tanstack/react-query';
import { useMemo, useRef, useState } from 'react';
import { useNow } from '../../kit/hooks/use-now.ts';
import { recordsOf } from '../../kit/record.ts';
import { ChannelComposer, useCommunityReadOnly } from '../../messaging/group/channel-composer.tsx';
import { ChannelMessages } from '../../messaging/group/channel-messages.tsx';
import { useChannelChat } from '../../messaging/group/use-channel-chat.ts';
import type { MessageListHandle } from '../../messaging/messages/message-list.tsx';
import { ChannelHeader, type ChannelPanel } from '../../service/guild/channel-header.tsx';
import { guildMembersQuery } from '../../service/guild/guild-members.ts';
import { useFriends } from '../../service/people/friend-queries.ts';
import { AntiFraudStrip } from './anti-fraud-banner.tsx';
import { channelBubble } from './channel-bubble.ts';
import { ChannelEmptyState, type EmptyStateActions } from './channel-empty-state.tsx';
import { ChannelWelcomeLine, dayLine } from './channel-lines.tsx';
import { MembersPanel } from './members/members-panel.tsx';
import { ChannelSearchPanel } from './search/channel-search-panel.tsx';
import { channelSenders } from './senders.ts';
import type { ChannelPlace } from './side-panel.tsx';

export interface TextChannelProps {
  channelId: string;
  channelName: string;
  channelTopic?: string;
  guildId: string;
  guildName: string;
  ownerId: string;
  /** The guild's first text channel. */
  isDefaultTextChannel: boolean;
  canManageRoles: boolean;
  canManageMessages: boolean;
  /**
   * The composer gets this as it is, while the empty state gets it combined with the community's
   * read-only state.
   */
  canSendMessages: boolean;
  currentUserId: string;
  /** The actions that an empty channel offers the owner. */
  emptyStateActions: EmptyStateActions;
}

/**
 * The image is a mask over a filled box, so the icon takes the text colour. Forced-colours mode
 * replaces ordinary backgrounds, hence the system colour there.
 */
const ICON = (
  <span className="size-3.5 shrink-0 bg-text forced-colors:bg-[CanvasText] [mask:url(/images/channel/icon-text-channel.svg)_center/contain_no-repeat]" />
);

/** All state resets when the channel changes. Only the member list, which belongs to the guild, stays mounted. */
export function TextChannel(channel: TextChannelProps) {
  const { channelId, channelName, guildId, guildName, ownerId, currentUserId } = channel;
  // Undefined means that no side panel is open.
  const [panel, setPanel] = useState<ChannelPanel | undefined>('members');
  const [shownId, setShownId] = useState(channelId);
  // Setting state during render makes React run this component again before its children, so the
  // new channel never appears with the old panel. An effect would first commit a frame with, say,
  // the search still open. `shownId` has to be set too, or the condition would stay true and the
  // renders would not end.
  if (shownId !== channelId) {
    setShownId(channelId);
    setPanel('members');
  }
  // Keeps one object while the four values are unchanged, so that opening or closing a panel
  // doesn't hand the children a new `place`.
  const place = useMemo(
    () => ({ guildId, guildName, channelId, channelName }),
    [guildId, guildName, channelId, channelName],
  );

  return (
    <div className="flex h-full flex-col bg-page">
      <ChannelHeader
        icon={ICON}
        channelName={channelName}
        channelTopic={channel.channelTopic}
        activePanel={panel}
        onPanelChange={setPanel}
      />
      <div className="flex min-h-0 grow">
        <Conversation
          key={channelId}
          channel={channel}
          place={place}
          searching={panel === 'search'}
          onCloseSearch={() => setPanel(undefined)}
        />
        {panel === 'members' && (
          <MembersPanel
            place={place}
            ownerId={ownerId}
            canManageRoles={channel.canManageRoles}
            currentUserId={currentUserId}
          />
        )}
      </div>
    </div>
  );
}

interface ConversationProps {
  channel: TextChannelProps;
  place: ChannelPlace;
  searching: boolean;
  onCloseSearch: () => void;
}

/** One channel's messages, with their composer and their search. */
function Conversation({ channel, place, searching, onCloseSearch }: ConversationProps) {
  const { channelId, channelName, guildId, ownerId, currentUserId, canManageMessages } = channel;
  // Connects the search to the message list: a selected result is revealed through this handle,
  // and nothing happens while it is null.
  const list = useRef<MessageListHandle>(null);
  const readOnly = useCommunityReadOnly();
  const senders = useSenders(guildId);
  // Local midnight in milliseconds, which stays the same number all day: 14:05 and 14:06 give the
  // same value. The memo below therefore builds a new bubble only when the date or the senders
  // change, not with each new time from `useNow`.
  const today = new Date(useNow(60_000)).setHours(0, 0, 0, 0);
  const bubble = useMemo(() => channelBubble(senders, new Date(today)), [senders, today]);
  const here = { guildId, channelId, channelName, canManageMessages };
  const chat = useChannelChat({ ...here, tag: 'TextChannel', triesTwice: true, names: senders.names });

  return (
    <>
      <div className="flex min-w-0 grow basis-0 flex-col">
        <AntiFraudStrip userId={currentUserId} guildId={guildId} />
        <ChannelMessages
          {...here}
          ref={list}
          chat={chat}
          reportSource="text_channel"
          grouped
          bubble={bubble}
          line={dayLine}
          start={<ChannelWelcomeLine channelName={channelName} />}
          empty={
            <ChannelEmptyState
              actions={channel.emptyStateActions}
              canSendMessages={channel.canSendMessages && !readOnly}
              showServerOnboarding={channel.isDefaultTextChannel && ownerId !== '' && ownerId === currentUserId}
            />
          }
        />
        <ChannelComposer chat={chat} channelName={channelName} canSendMessages={channel.canSendMessages} />
      </div>
      {searching && (
        <ChannelSearchPanel
          place={place}
          currentUserId={currentUserId}
          log={chat.log}
          names={senders.names}
          onMessageSelect={(id) => list.current?.reveal(id)}
          onClose={onCloseSearch}
        />
      )}
    </>
  );
}

/** Only the first page of members is read for names and levels. */
function useSenders(guildId: string) {
  const { data: members } = useInfiniteQuery({
    ...guildMembersQuery(guildId, 'text-nicknames'),
    meta: { silent: true },
  });
  const { data: friends } = useFriends();
  // Either list may still be undefined here, and the result is built again as each one arrives.
  // Its identity must hold between those moments, because the bubble's memo depends on it.
  return useMemo(() => channelSenders(recordsOf(members), recordsOf(friends)), [members, friends]);
}
