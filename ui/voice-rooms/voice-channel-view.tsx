import { PlainView } from '../kit/display/plain-view.tsx';
import type { VoiceParticipant } from '../voice/participants.ts';

export interface VoiceChannelViewProps {
  channelId: string;
  channelName: string;
  channelTopic?: string;
  onlineCount?: number;
  maxUsers?: number;
  guildId: string;
  guildName: string;
  ownerId: string;
  canManageRoles: boolean;
  canManageMessages: boolean;
  canManageVoiceMode: boolean;
  currentUserId: string;
  /** Who is in the channel, as the service says; nothing until it has said so. */
  spectatorMembers?: readonly VoiceParticipant[];
  onOpenEnergySupply: () => void;
}

export function VoiceChannelView({ channelName }: VoiceChannelViewProps) {
  return <PlainView title={channelName} />;
}
