import type { ReactNode } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { ChatIcon, SearchIcon, UsersIcon } from '../../kit/display/icons.ts';
import { Tag } from '../../kit/display/tag.tsx';

/** A text channel has "members" and "search", a voice channel "members" and "voiceChat". */
export type ChannelPanel = 'members' | 'search' | 'voiceChat';

interface ChannelHeaderProps {
  icon: ReactNode;
  channelName: string;
  channelTopic?: string;
  badge?: ReactNode;
  activePanel: ChannelPanel | undefined;
  /** Called without a panel to close the open one. */
  onPanelChange: (panel: ChannelPanel | undefined) => void;
  isVoiceChannel?: boolean;
  chatUnread?: boolean;
}

/** The title bar of a text or voice channel, with the buttons of its side panels. */
export function ChannelHeader(header: ChannelHeaderProps) {
  const { icon, channelName, badge, activePanel, onPanelChange, isVoiceChannel = false, chatUnread = false } = header;
  const topic = header.channelTopic?.trim();
  const toggle = (panel: ChannelPanel) => ({
    active: panel === activePanel,
    onClick: () => onPanelChange(panel === activePanel ? undefined : panel),
  });
  return (
    <header className="flex h-12 shrink-0 items-center gap-2 border-b border-line pr-3 pl-5 beside-badge:pr-46">
      <div className="flex min-w-0 grow items-center gap-2.5 overflow-hidden">
        {icon}
        <h1 className="shrink-0 text-[20px] font-bold whitespace-nowrap">{channelName}</h1>
        {topic && (
          <p title={topic} className="max-w-130 truncate border-l border-line pl-2.5 text-note text-faint">
            {topic}
          </p>
        )}
        {badge && <Tag tone="quiet">{badge}</Tag>}
      </div>
      <ChannelHeaderButton plain label={isVoiceChannel ? '打开频道成员' : '打开成员列表'} {...toggle('members')}>
        <UsersIcon />
      </ChannelHeaderButton>
      {isVoiceChannel ? (
        <ChannelHeaderButton
          label="打开聊天"
          unread={chatUnread && activePanel !== 'voiceChat'}
          {...toggle('voiceChat')}
        >
          <ChatIcon />
        </ChannelHeaderButton>
      ) : (
        <ChannelHeaderButton plain label="频道搜索" tip={false} {...toggle('search')}>
          <SearchIcon />
        </ChannelHeaderButton>
      )}
    </header>
  );
}

interface ChannelHeaderButtonProps {
  label: string;
  /** False for no tooltip: the label is then only the accessible name. */
  tip?: false;
  /** The button's panel is open. */
  active: boolean;
  onClick: () => void;
  /** Shows the active state by the icon's colour only. */
  plain?: boolean;
  unread?: boolean;
  children: ReactNode;
}

export function ChannelHeaderButton({ active, plain, unread, children, ...button }: ChannelHeaderButtonProps) {
  const ground = plain ? 'enabled:hover:bg-transparent aria-pressed:bg-transparent' : '';
  return (
    <span className="relative shrink-0">
      <IconButton {...button} on={active} className={`size-7.5 text-faint ${ground}`}>
        {children}
      </IconButton>
      {unread && (
        <span
          role="img"
          aria-label="有未读聊天消息"
          className="pointer-events-none absolute top-0.5 right-0.5 size-2 rounded-full bg-danger"
        />
      )}
    </span>
  );
}
