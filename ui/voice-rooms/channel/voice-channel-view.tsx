/*
 * Puts together the page of one voice channel: header, tiles or screen shares, seat button, side
 * panel and participant menu. The voice engine says whether the user is connected here, which
 * switches the chat on. Chat messages are passed to the stage, and the stage's mode and seats
 * decide who gets a tile and whether the seat button appears. Notices run the other way, from the
 * stage into the chat log. The same member list supplies the grid, the shares and the members
 * panel, but host mode narrows the grid to seated members.
 */
import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { MicIcon, MicOffIcon, SpeakerIcon } from '../../kit/display/icons.ts';
import { useElementSize } from '../../kit/hooks/use-element-size.ts';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { useStore } from '../../kit/store.ts';
import { useChannelChat } from '../../messaging/group/use-channel-chat.ts';
import { ChannelHeader, type ChannelPanel } from '../../service/guild/channel-header.tsx';
import { countVoiceParticipants } from '../../service/guild/voice-stage.ts';
import type { VoiceParticipant } from '../../voice/participants.ts';
import { useVoice } from '../../voice/react/use-voice.ts';
import { ShareStage } from '../share/share-stage.tsx';
import { useScreenShares } from '../share/use-screen-shares.ts';
import { type MenuShape, useParticipantMenu } from '../tiles/use-participant-menu.tsx';
import { EmptyVoiceChannel } from './empty-voice-channel.tsx';
import { useChannelStage } from './use-channel-stage.ts';
import { useMeritLabels } from './use-merit-labels.ts';
import { useShownMembers } from './use-shown-members.ts';
import { VoiceChatPanel } from './voice-chat-panel.tsx';
import { VoiceGrid } from './voice-grid.tsx';
import { VoiceMembersPanel } from './voice-members-panel.tsx';

export interface VoiceChannelViewProps {
  channelId: string;
  channelName: string;
  channelTopic?: string;
  onlineCount?: number;
  maxUsers?: number;
  guildId: string;
  guildName: string;
  ownerId: string;
  canManageMessages: boolean;
  currentUserId: string;
  /** The channel's members according to the service; undefined until loaded. */
  spectatorMembers?: readonly VoiceParticipant[];
  onOpenEnergySupply: () => void;
}

/** Keeps the floating seat button off the lowest tile's name. */
const SEAT_BUTTON_ROOM = 48;

/**
 * Pixels by menu content: 96 for the user's own menu, 40 * 5 + 44 = 244 for someone who can be
 * added as a friend, and 204 for others.
 */
const menuHeight = ({ isSelf, canAddFriend }: MenuShape) => (isSelf ? 96 : 40 * (canAddFriend ? 5 : 4) + 44);

/** A guild's voice channel. It displays and controls the voice connection, but never joins or leaves. */
export function VoiceChannelView(view: VoiceChannelViewProps) {
  // `maxUsers` is only displayed: with the default, three members give the badge 03/50, and no
  // limit is enforced here.
  const { guildId, guildName, channelId, channelName, ownerId, canManageMessages, currentUserId, maxUsers = 50 } = view;
  const channel = { guildId, channelId, channelName, canManageMessages };
  // Being connected to another channel counts as not connected, so chat and seat button stay off
  // there too.
  const connectedHere = useVoice((voice) => voice.connected && voice.channelId === channelId);

  const chat = useChannelChat({
    ...channel,
    tag: 'VoiceChannel',
    cue: 'voice-interaction',
    undatedStart: true,
    enabled: connectedHere,
    // `stage` is declared further down, because it needs `chat.log` first. This works as long as
    // the callback runs after the render; a call during `useChannelChat` itself would throw.
    onReceived: (messages) => stage.applyVoiceStageMessages(messages),
  });
  const chatUnread = useStore(chat.unread);
  const stage = useChannelStage({ guildId, channelId, userId: currentUserId }, chat.log.say);
  const { mode, seats } = useStore(stage);
  const hostMode = mode === 'host';
  // Seats are keyed by user id, so the button's look and action follow the stage and not a local
  // flag.
  const seated = seats.has(currentUserId);

  const { members, isKnown, remoteUserCount } = useShownMembers(channelId, view.spectatorMembers);
  // Outside host mode everyone has a tile. In host mode members without a seat appear only in the
  // members panel, which gets the full list.
  const inGrid = hostMode ? members.filter(({ id }) => seats.has(id)) : members;
  // Host mode counts the seated members. Otherwise the helper gets `undefined` as participant
  // count while the members are merely remembered from earlier, so that a stale list isn't passed
  // off as a current number.
  const count = hostMode
    ? inGrid.length
    : countVoiceParticipants({
        connected: connectedHere,
        remoteUserCount,
        participantCount: isKnown ? inGrid.length : undefined,
        onlineCount: view.onlineCount,
      });

  const meritLabels = useMeritLabels(guildId);
  const shares = useScreenShares(currentUserId, 'VoiceChannelView');
  const menu = useParticipantMenu({
    place: { guildId, guildName, channelId, channelName },
    reportContext: {
      source: 'voice_channel_member',
      guild_id: guildId,
      channel_id: channelId,
      channel_name: channelName,
    },
    height: menuHeight,
  });

  // The panel is stored with the channel it was opened in.
  const [side, setSide] = useState<{ channelId: string; panel?: ChannelPanel }>({ channelId });
  // Resets during render, so a panel opened in the previous channel closes on a switch. The
  // condition ends the loop: after the update both ids are equal.
  if (side.channelId !== channelId) setSide({ channelId });
  // Shared by both panels; a steady identity matters to the memoised chat panel.
  const closePanel = useStable(() => setSide({ channelId }));
  const [measure, size] = useElementSize();

  // A function because the button has two places: inside the empty state without a class, or
  // floating over the grid with one.
  const seatButton = (className?: string) => (
    <Button
      round
      ignoreDoubleClick
      look={seated ? 'plain' : 'primary'}
      onClick={seated ? stage.leaveMicSeat : stage.takeMicSeat}
      className={className}
    >
      {seated ? <MicOffIcon /> : <MicIcon />}
      {seated ? '下麦' : '上麦'}
    </Button>
  );
  // In the empty state the button is also withheld from a seated user, who could otherwise be
  // offered to leave a seat where no tile is shown.
  const offersSeat = hostMode && connectedHere;

  return (
    <div className="flex h-full min-w-0 grow flex-col">
      <ChannelHeader
        isVoiceChannel
        icon={<SpeakerIcon className="text-success" />}
        channelName={channelName}
        channelTopic={view.channelTopic}
        badge={`${String(count).padStart(2, '0')}/${maxUsers}`}
        activePanel={side.panel}
        onPanelChange={(panel) => setSide({ channelId, panel })}
        chatUnread={chatUnread}
      />
      <div ref={measure} className="relative grow overflow-clip">
        <ShareStage
          shares={shares}
          participants={members}
          ownerId={ownerId}
          onMenu={menu.open}
          onOpenEnergySupply={view.onOpenEnergySupply}
        >
          {inGrid.length === 0 ? (
            <EmptyVoiceChannel hostMode={hostMode} count={count} seatButton={offersSeat && !seated && seatButton()} />
          ) : (
            <>
              <VoiceGrid
                participants={inGrid}
                {...{ ownerId, meritLabels, size, shares }}
                freeBelow={offersSeat ? SEAT_BUTTON_ROOM : 0}
                onMenu={menu.open}
              />
              {offersSeat && seatButton('absolute bottom-4 left-1/2 -translate-x-1/2 shadow-float')}
            </>
          )}
        </ShareStage>
        {side.panel === 'members' && (
          <VoiceMembersPanel
            members={members}
            onClose={closePanel}
            onChoose={(member, event) => {
              // The event goes to the menu, as it does when a tile opens it; the panel then makes
              // way.
              menu.open(member, event);
              closePanel();
            }}
          />
        )}
        {side.panel === 'voiceChat' && (
          <VoiceChatPanel {...channel} {...{ chat, connectedHere }} onClose={closePanel} />
        )}
      </div>
      {menu.layers}
    </div>
  );
}
