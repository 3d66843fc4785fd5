import { PlainView } from '../kit/display/plain-view.tsx';

export interface TextChannelProps {
  channelId: string;
  channelName: string;
  channelTopic?: string;
  onlineCount?: number;
  guildId: string;
  guildName: string;
  ownerId: string;
  /** The guild's first text channel. */
  isDefaultTextChannel: boolean;
  canManageRoles: boolean;
  canManageMessages: boolean;
  canSendMessages: boolean;
  currentUserId: string;
  /** What a channel without messages offers. */
  emptyStateActions: {
    onCreateChannel: () => void;
    onInviteFriend: () => void;
    onOpenEnergySupply: () => void;
  };
}

/** Made anew for every channel. */
export function TextChannel({ channelName }: TextChannelProps) {
  return <PlainView title={channelName} />;
}
