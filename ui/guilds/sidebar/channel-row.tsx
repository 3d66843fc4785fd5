/*
 * Draws the clickable rows for channels in a guild's sidebar: one component for text-like
 * channels, one for voice channels. Both are memoised and hand the channel object back to their
 * callbacks, so a parent can give the same functions to every row instead of a new closure for
 * each. The voice row also reads the shared armed-click store to know whether it is waiting for a
 * second click. Buttons laid over a row are its siblings, not its children, so pressing one does
 * not press the row as well.
 */
import { memo } from 'react';
import type { ArmedClick } from '../../kit/controls/behaviour/armed-click.ts';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { Row } from '../../kit/controls/row.tsx';
import {
  ChevronDownIcon,
  GearIcon,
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

/**
 * Without a password nothing is drawn. With one, the lock is open if the channel is `verified` and
 * closed otherwise.
 */
const Padlock = ({ hasPassword, verified }: SidebarChannel) =>
  hasPassword && (verified ? <UnlockIcon className="size-3.5" /> : <LockIcon className="size-3.5" />);

const Name = ({ name, muted }: { name: string; muted: boolean }) =>
  muted ? <span className="opacity-50">{name}</span> : name;

export type QuickActions = Record<'invite' | 'edit', (channel: SidebarChannel) => void>;

interface TextChannelRowProps {
  channel: SidebarChannel;
  active: boolean;
  muted: boolean;
  unread: number;
  onPress: (channel: SidebarChannel) => void;
  /** Shown on the open channel, to users who may invite and edit. */
  quickActions?: QuickActions;
}

/** A text or announcement channel, or the community home. */
export const TextChannelRow = memo(({ channel, active, muted, unread, onPress, quickActions }: TextChannelRowProps) => {
  // `isHome` is tested before the type, so the home keeps its icon whatever type it carries. Any
  // other type than text ends up with the megaphone.
  const Icon = channel.isHome ? HomeIcon : channel.type === ChannelKind.text ? HashIcon : MegaphoneIcon;
  return (
    <div className="relative">
      <Row
        icon={<Icon />}
        on={active}
        hot={unread > 0}
        onClick={() => onPress(channel)}
        className={quickActions ? 'pr-15' : ''}
        end={
          <span className="flex items-center gap-1.5">
            <UnreadBadge count={unread} withShadow={false} />
            <Padlock {...channel} />
          </span>
        }
      >
        <Name name={channel.name} muted={muted} />
      </Row>
      {quickActions && (
        <div className="absolute top-1.25 right-1.5 flex">
          <IconButton label="邀请" tip="top" size="s" onClick={() => quickActions.invite(channel)}>
            <UserPlusIcon className="size-4" />
          </IconButton>
          <IconButton label="编辑频道" tip="top" size="s" onClick={() => quickActions.edit(channel)}>
            <GearIcon className="size-4" />
          </IconButton>
        </div>
      )}
    </div>
  );
});

interface VoiceChannelRowProps {
  channel: SidebarChannel;
  active: boolean;
  muted: boolean;
  /**
   * Padded to two digits in the row, unlike the limit: 3 people with a limit of 10 read as 03/10.
   */
  count: number;
  max: number;
  /**
   * Dims the row, colours the count and sets `aria-disabled`. The same flag goes to `onPress`, so
   * refusing the press is up to that callback.
   */
  full: boolean;
  /** Whether the member list below is collapsed; undefined while it is empty. */
  folded?: boolean;
  armed: ArmedClick;
  onPress: (channel: SidebarChannel, full: boolean) => void;
  onFold: (channel: SidebarChannel) => void;
}

export const VoiceChannelRow = memo(
  ({ channel, active, muted, count, max, full, folded, armed, onPress, onFold }: VoiceChannelRowProps) => {
    const { id, name } = channel;
    // True for the one channel whose id the store holds. The tooltip also requires a free seat,
    // because a channel can fill up between the first and the second click.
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
            <Name name={name} muted={muted} />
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
