import type { Observable } from '../../kit/store.ts';
import { useStore } from '../../kit/store.ts';
import { CommunityHome, RecruitHall, RoomVoiceView, TextChannel, VoiceChannelView } from '../../screens.ts';
import { ChannelKind, type Guild } from '../../service/guild/guild.ts';
import type { EnterRoom } from '../../service/room/team-room.ts';
import { isRoomChannel } from '../../voice/rtc/formats.ts';
import { channelTree, firstTextChannel, isChannelTab, rightsIn, type SidebarChannel } from '../channel-tree.ts';
import type { VoiceMembers } from './guild-voice.ts';
import { uploadHomeCover } from './home-cover.ts';

interface ChannelViewProps {
  guildId: string;
  /** Undefined while loading. */
  guild?: Guild;
  /** A channel, room or tab. */
  channelId: string;
  /** The channel's record, if `channelId` names one of the guild's channels. */
  channel?: SidebarChannel;
  isOwner: boolean;
  currentUserId: string;
  members: Observable<VoiceMembers>;
  onJoinRoom: EnterRoom;
  onCreateChannel: () => void;
  onInviteFriend: () => void;
  onOpenEnergySupply: () => void;
}

/** The screen that belongs to the open channel. */
export function ChannelView({
  guildId,
  guild,
  channelId,
  channel,
  isOwner,
  currentUserId,
  members,
  ...on
}: ChannelViewProps) {
  const spectatorMembers = useStore(members, (all) => all.get(channelId));
  const { onOpenEnergySupply } = on;
  const inGuild = { guildId, guildName: guild?.name ?? '', onOpenEnergySupply };

  if (isChannelTab(channelId)) {
    const isUniversityCommunity = Boolean(guild?.university_id);
    return (
      <RecruitHall
        guildId={guildId}
        gameId={guild?.game_id ?? undefined}
        isOfficialCommunity={guild?.is_official === true && !isUniversityCommunity}
        isUniversityCommunity={isUniversityCommunity}
        onJoinRoom={on.onJoinRoom}
        onOpenEnergySupply={onOpenEnergySupply}
      />
    );
  }
  if (isRoomChannel(channelId)) return <RoomVoiceView roomId={channelId} onJoinRoom={on.onJoinRoom} {...inGuild} />;

  const { canEditCover, canManageContent, canSendMessages, ...rights } = rightsIn(guild, channel, isOwner);
  if (guild && channel?.isHome) {
    return (
      <CommunityHome
        guild={guild}
        onEditCover={canEditCover ? (file) => uploadHomeCover(guildId, file) : undefined}
        canManageContent={canManageContent}
      />
    );
  }
  const common = {
    ...inGuild,
    ...rights,
    channelId,
    channelTopic: channel?.topic,
    onlineCount: channel?.onlineCount,
    ownerId: String(guild?.owner_id ?? ''),
    currentUserId,
  };
  if (channel?.type === ChannelKind.voice) {
    return (
      <VoiceChannelView
        {...common}
        channelName={channel.name || '语音频道'}
        maxUsers={channel.maxUsers}
        spectatorMembers={spectatorMembers}
      />
    );
  }
  return (
    <TextChannel
      {...common}
      channelName={channel?.name || '综合'}
      isDefaultTextChannel={guild !== undefined && firstTextChannel(channelTree(guild))?.id === channelId}
      canSendMessages={canSendMessages}
      emptyStateActions={on}
    />
  );
}
