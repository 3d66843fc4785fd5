/*
 * Turns a guild's channels, categories, team rooms and voice members into one flat array of rows
 * and draws the visible ones in a virtual list. Stores supply folding, muting and voice members,
 * and the live voice state replaces the listed members of the channel the user is in.
 * `sidebarRows` decides which rows exist, and `draw` picks a component for each kind. Clicks go to
 * the parent or change the fold set in `memory`, which leads to new rows.
 */
import { type MouseEvent, useEffect, useMemo, useState } from 'react';
import { type ArmedClick, createArmedClick } from '../../kit/controls/behaviour/armed-click.ts';
import { Row } from '../../kit/controls/row.tsx';
import { UserPlusIcon } from '../../kit/display/icons.ts';
import { VirtualList } from '../../kit/display/virtual-list.tsx';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { type Observable, useStore } from '../../kit/store.ts';
import { toggled } from '../../kit/toggled.ts';
import { getChannelConversationId } from '../../messaging/formats/conversation-id.ts';
import { useIMUnreadConversations } from '../../messaging/unread-store.ts';
import type { TeamRoom } from '../../service/room/team-room.ts';
import { useUser } from '../../service/session/current-user.ts';
import { liveMembers } from '../../voice/live-members.ts';
import { useVoice } from '../../voice/react/use-voice.ts';
import { CHANNEL_TAB_MAP, type SidebarCategory, type SidebarChannel } from '../channel-tree.ts';
import type { OpenMenu } from '../menus/sidebar-menus.tsx';
import { AdvertisementSlot, SIDEBAR_AD_SLOT, useAdSlot } from '../page/advertisement-slot.tsx';
import type { VoiceMembers } from '../page/guild-voice.ts';
import { CategoryRow } from './category-row.tsx';
import { type QuickActions, TextChannelRow, VoiceChannelRow } from './channel-row.tsx';
import { AwaitedMember, MemberRow } from './member-row.tsx';
import { RoomRow } from './room-row.tsx';
import type { SidebarMemory } from './sidebar-memory.ts';
import { categoryKey, channelKey, openRoomCount, type SidebarRow, sidebarRows } from './sidebar-rows.ts';

/** Row heights, including the 2 px gap. */
const HEIGHTS: Record<SidebarRow['kind'], number> = {
  advertisement: 120,
  home: 36,
  recruit: 36,
  category: 40,
  channel: 36,
  voice: 36,
  member: 32,
  awaited: 32,
  rooms: 40,
  room: 60,
};
/**
 * The list places rows by these numbers, so they must match what is drawn. A category is 38 px
 * high (h-9.5 at a 16 px root font) plus 1 px above and below from the `py-px` wrapper, which
 * makes 40.
 */
const heightOf = ({ kind }: SidebarRow) => HEIGHTS[kind];
const keyOf = ({ key }: SidebarRow) => key;

interface ChannelListProps {
  topChannels: readonly SidebarChannel[];
  categories: readonly SidebarCategory[];
  activeTab: string;
  activeChannelId?: string;
  isOfficial: boolean;
  rooms: readonly TeamRoom[];
  voiceChannelMembers: Observable<VoiceMembers>;
  memory: SidebarMemory;
  /** The ids of the channels on do-not-disturb. */
  muted: Observable<ReadonlySet<string>>;
  armedChannel: ArmedClick;
  onPressChannel: (channel: SidebarChannel, full?: boolean) => void;
  onPressHome: (channel: SidebarChannel) => void;
  onTabChange: (tab: string) => void;
  onPressRoom: (room: TeamRoom) => void;
  onOpenMenu: (menu: OpenMenu) => void;
  /** Set only if the user has the rights for them. */
  quickActions?: QuickActions;
  onCreateIn?: (category: SidebarCategory) => void;
}

/** The sidebar's scrolling list, virtualised: only visible rows are rendered. */
export function ChannelList(props: ChannelListProps) {
  const { topChannels, categories, activeTab, activeChannelId, isOfficial, rooms, armedChannel, memory } = props;
  const { data: user } = useUser();
  const { unreadByConversation } = useIMUnreadConversations();
  // This object goes whole into `liveMembers` and `sidebarRows` and is a dependency of `rows`. A
  // voice field that they come to need must be picked here first.
  const voice = useVoice(
    ({ connected, channelId, participants, remoteUsers, micOn, speakerOn, manualMute, serverMuted }) => {
      return { connected, channelId, participants, remoteUsers, micOn, speakerOn, manualMute, serverMuted };
    },
  );
  const listed = useStore(props.voiceChannelMembers);
  const folded = useStore(memory.folded);
  const muted = useStore(props.muted);
  // While muted channels aren't being hidden, `sidebarRows` gets undefined; the rows still use
  // `muted` for their own display.
  const hidden = useStore(memory.hideMuted) ? muted : undefined;
  // A dismissal lasts as long as this component stays mounted.
  const [showsAds, setShowsAds] = useState(true);
  const hasAdvertisement = useAdSlot(SIDEBAR_AD_SLOT).ads.length > 0 && showsAds;
  // Passing the function itself makes React call it once, so all room rows share one armed click
  // across renders.
  const [armedRoom] = useState(createArmedClick);
  // The effect does nothing on mount; it returns `disarm` as its cleanup, so an armed room doesn't
  // outlive the list.
  useEffect(() => armedRoom.disarm, [armedRoom]);

  const rows = useMemo(() => {
    const here = voice.connected && voice.channelId;
    // Works on a copy, since `listed` belongs to the store and must not be changed. With channel
    // '5' connected, only the entry for '5' is replaced; other channels keep their listed members.
    const members = here ? new Map(listed).set(here, liveMembers(voice, listed.get(here), user)) : listed;
    const shown = { topChannels, categories, activeChannelId, isOfficial, hasAdvertisement, rooms };
    return sidebarRows({ ...shown, folded, hidden, members, voice });
  }, [
    topChannels,
    categories,
    activeChannelId,
    isOfficial,
    hasAdvertisement,
    rooms,
    folded,
    hidden,
    listed,
    voice,
    user,
  ]);

  // Categories and voice channels share one set of folded keys, so `categoryKey` and `channelKey`
  // must not give the same string.
  const toggle = (key: string) => memory.folded.set((now) => toggled(now, key));
  // `CategoryRow` is memoised, so a handler made anew on each render would draw every heading
  // again.
  const foldCategory = useStable((category: SidebarCategory) => toggle(categoryKey(category)));
  const foldMembers = useStable((channel: SidebarChannel) => toggle(channelKey(channel)));
  // A room without an id ignores the click. Otherwise the parent hears of it only when `press`
  // returns a truthy value for that id.
  const pressRoom = useStable((room: TeamRoom) => room.id && armedRoom.press(room.id) && props.onPressRoom(room));

  const openMenu = (row: SidebarRow, event: MouseEvent) => {
    event.preventDefault();
    const anchor = { x: event.clientX, y: event.clientY };
    // Member rows also carry a `channel`, so they have to be tested before the general channel
    // case or they would open the channel's menu. Rows that match neither test open nothing,
    // though the browser's own menu is suppressed for them too.
    if (row.kind === 'member' || row.kind === 'category') props.onOpenMenu({ ...row, anchor });
    else if ('channel' in row) props.onOpenMenu({ kind: 'channel', channel: row.channel, anchor });
  };

  const draw = (row: SidebarRow) => {
    switch (row.kind) {
      case 'advertisement':
        return (
          <AdvertisementSlot
            code={SIDEBAR_AD_SLOT}
            aspectRatio="2 / 1"
            onDismiss={() => setShowsAds(false)}
            className="mt-0.5 mb-1"
          />
        );
      case 'recruit':
        return (
          <Row
            icon={<UserPlusIcon />}
            on={activeTab === CHANNEL_TAB_MAP.recruit}
            onClick={() => props.onTabChange(CHANNEL_TAB_MAP.recruit)}
            end={<OpenRooms count={openRoomCount(rooms)} />}
          >
            招募大厅
          </Row>
        );
      // Both kinds look alike and differ in the press handler. Quick actions go to the active row
      // alone, and a conversation without an unread entry counts as 0.
      case 'home':
      case 'channel': {
        const { channel } = row;
        const active = channel.id === activeChannelId;
        return (
          <TextChannelRow
            channel={channel}
            active={active}
            unread={unreadByConversation.get(getChannelConversationId(channel.id)) ?? 0}
            onPress={row.kind === 'home' ? props.onPressHome : props.onPressChannel}
            muted={muted.has(channel.id)}
            quickActions={active ? props.quickActions : undefined}
          />
        );
      }
      case 'category':
        return (
          <CategoryRow category={row.category} folded={row.folded} onFold={foldCategory} onCreate={props.onCreateIn} />
        );
      case 'voice':
        return (
          <VoiceChannelRow
            channel={row.channel}
            active={row.channel.id === activeChannelId}
            muted={muted.has(row.channel.id)}
            {...row.seats}
            folded={row.folded}
            armed={armedChannel}
            onPress={props.onPressChannel}
            onFold={foldMembers}
          />
        );
      case 'member': {
        const { id, name, avatar, isSpeaking = false, selfMute, serverMute, selfDeaf, serverDeaf } = row.member;
        // Local microphone state applies just to the user's own row in the connected channel. If
        // the user is listed in some other channel, that row relies on the reported `selfMute`
        // like anyone else's.
        const own = id === String(user?.id) && voice.connected && voice.channelId === row.channel.id;
        // With push-to-talk the microphone is off while the key is up, which doesn't count as muted.
        const micOff = own ? voice.manualMute || voice.serverMuted : selfMute;
        return (
          <MemberRow
            name={name}
            avatar={avatar}
            speaking={isSpeaking}
            muted={Boolean(micOff || serverMute)}
            deafened={Boolean(selfDeaf || serverDeaf)}
          />
        );
      }
      case 'awaited':
        return <AwaitedMember />;
      // The heading counts all rooms, while the dots on the recruit row count what `openRoomCount`
      // returns, so the two can differ.
      case 'rooms':
        return (
          <h3 className="flex h-9.5 items-end justify-between pr-2.5 pb-1.5 pl-2 text-hint text-faint">
            开黑语音房<span>{rooms.length}个活跃</span>
          </h3>
        );
      case 'room':
        return <RoomRow room={row.room} armed={armedRoom} onPress={pressRoom} />;
    }
  };

  // The context menu is handled on the wrapper, so it covers each kind of row, including its
  // padding. The wrapper's role of none keeps it out of the accessibility tree.
  return (
    <VirtualList
      label="频道"
      items={rows}
      itemKey={keyOf}
      rowHeight={heightOf}
      steady
      // The rows reach the scroll bar, which would cut a focus ring around them.
      className="min-h-0 grow py-1.5 pl-2 [scrollbar-gutter:stable] **:focus-visible:-outline-offset-2"
    >
      {(row) => (
        <div role="none" className="py-px" onContextMenu={(event) => openMenu(row, event)}>
          {draw(row)}
        </div>
      )}
    </VirtualList>
  );
}

/**
 * Draws one dot per room and gives them a single spoken label, since the dots have no text of
 * their own.
 */
function OpenRooms({ count }: { count: number }) {
  // Without this, a count of 0 would still leave an empty image that is announced as zero rooms.
  if (count === 0) return null;
  return (
    <span role="img" aria-label={`当前有 ${count} 个可招募房间`} className="flex gap-1">
      {Array.from({ length: count }, (_, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the dots are identical.
        <span key={place} className="size-1.5 rounded-full bg-success" />
      ))}
    </span>
  );
}
