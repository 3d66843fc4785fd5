import { memo } from 'react';
import type { ArmedClick } from '../../kit/controls/armed-click.ts';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { Row } from '../../kit/controls/row.tsx';
import {
  ChevronDownIcon,
  HashIcon,
  HomeIcon,
  LockIcon,
  MegaphoneIcon,
  SpeakerIcon,
  SpeakerLowIcon,
  UnlockIcon,
  UserPlusIcon,
} from '../../kit/display/icons.ts';
import { UnreadBadge } from '../../kit/display/unread-badge.tsx';
import { Tooltip } from '../../kit/layers/tooltip.tsx';
import { useStore } from '../../kit/store.ts';
import { ChannelKind } from '../../service/guild/guild.ts';
import type { SidebarChannel } from '../channel-tree.ts';

const Padlock = ({ hasPassword, verified }: SidebarChannel) =>
  hasPassword && (verified ? <UnlockIcon className="size-3.5" /> : <LockIcon className="size-3.5" />);

interface TextChannelRowProps {
  channel: SidebarChannel;
  active: boolean;
  unread: number;
  onPress: (channel: SidebarChannel) => void;
  /** For those who may invite and edit, while the channel is open. */
  onInvite?: (channel: SidebarChannel) => void;
}

/** A text or announcement channel, or the community home. */
export const TextChannelRow = memo(({ channel, active, unread, onPress, onInvite }: TextChannelRowProps) => {
  const Icon = channel.isHome ? HomeIcon : channel.type === ChannelKind.text ? HashIcon : MegaphoneIcon;
  return (
    <div className="relative">
      <Row
        icon={<Icon />}
        on={active}
        hot={unread > 0}
        onClick={() => onPress(channel)}
        className={onInvite ? 'pr-9' : ''}
        end={
          <span className="flex items-center gap-1.5">
            <UnreadBadge count={unread} withShadow={false} />
            <Padlock {...channel} />
          </span>
        }
      >
        {channel.name}
      </Row>
      {onInvite && (
        <IconButton
          label="邀请"
          tip="top"
          onClick={() => onInvite(channel)}
          size="s"
          className="absolute top-1.25 right-1.5"
        >
          <UserPlusIcon className="size-4" />
        </IconButton>
      )}
    </div>
  );
});

interface VoiceChannelRowProps {
  channel: SidebarChannel;
  active: boolean;
  count: number;
  max: number;
  full: boolean;
  /** Whether the members below are folded away; nothing while there are none. */
  folded?: boolean;
  armed: ArmedClick;
  onPress: (channel: SidebarChannel, full: boolean) => void;
  onFold: (channel: SidebarChannel) => void;
}

export const VoiceChannelRow = memo(
  ({ channel, active, count, max, full, folded, armed, onPress, onFold }: VoiceChannelRowProps) => {
    const { id, name } = channel;
    const isArmed = useStore(armed, (armedId) => armedId === id);
    const Icon = count > 0 ? SpeakerIcon : SpeakerLowIcon;
    return (
      <div className="relative">
        <Tooltip label="再次点击进入语音频道" side="top" open={isArmed && !full}>
          <Row
            icon={<Icon />}
            on={active}
            hot={count > 0}
            aria-disabled={full || undefined}
            onClick={() => onPress(channel, full)}
            className={`pr-7 ${full ? 'cursor-not-allowed opacity-60' : ''}`}
            end={
              <span className="flex items-center gap-1.5">
                <Padlock {...channel} />
                <span className={full ? 'text-danger-text' : ''}>
                  {String(count).padStart(2, '0')}/{max}
                </span>
              </span>
            }
          >
            {name}
          </Row>
        </Tooltip>
        {folded !== undefined && (
          <IconButton
            label={`${folded ? '展开' : '收起'}${name}成员`}
            tip={false}
            aria-expanded={!folded}
            onClick={() => onFold(channel)}
            size="s"
            className="absolute top-1.25 right-0.5 text-faint"
          >
            <ChevronDownIcon className={`transition-transform ${folded ? '-rotate-90' : ''}`} />
          </IconButton>
        )}
      </div>
    );
  },
);
