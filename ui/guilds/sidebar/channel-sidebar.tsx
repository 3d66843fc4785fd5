/*
 * Assembles the left column of a guild's page and holds its short-lived state: the armed channel,
 * the channel awaiting a password, the open menu and the dialogs. Fold state and the voice panel's
 * memory come in through props instead. A channel click goes to `press`, which gets a verdict from
 * `pressOf` and then arms, asks for a password or selects; the home is selected directly. The body
 * tests for an empty guild first, then for loaded channels, then for a failed load, and otherwise
 * shows the skeleton.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { createArmedClick } from '../../kit/controls/behaviour/armed-click.ts';
import { Button } from '../../kit/controls/button.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { FailedState } from '../../kit/display/failed-state.tsx';
import { Skeleton } from '../../kit/display/skeleton.tsx';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { recordsOf } from '../../kit/record.ts';
import type { Observable } from '../../kit/store.ts';
import { answerOf, getErrorMessage } from '../../service/client.ts';
import { postApiGuildsByIdChannelsByCidVerify } from '../../service/operations/guilds.ts';
import { getApiRoomsOptions } from '../../service/operations/rooms.ts';
import { filterDissolvingRooms } from '../../service/room/dissolving-rooms.ts';
import { PasswordPrompt } from '../../service/room/password-prompt.tsx';
import type { EnterRoom, TeamRoom } from '../../service/room/team-room.ts';
import { useRoomJoin } from '../../service/room/use-room-join.tsx';
import { useUser } from '../../service/session/current-user.ts';
import { toast } from '../../service/window/toast-store.ts';
import type { PanelMemory } from '../../voice/panel/panel-memory.ts';
import { VoiceControlPanel } from '../../voice/panel/voice-control-panel.tsx';
import { useVoiceSource } from '../../voice/react/use-voice.ts';
import { allChannels, type ChannelTree, type SidebarCategory, type SidebarChannel } from '../channel-tree.ts';
import { loadChannelMute } from '../menus/channel-mute.ts';
import { MenuDialogs } from '../menus/menu-dialogs.tsx';
import { type OpenMenu, SidebarMenus } from '../menus/sidebar-menus.tsx';
import { useSidebarDialogs } from '../menus/use-sidebar-dialogs.ts';
import type { VoiceMembers } from '../page/guild-voice.ts';
import { ChannelList } from './channel-list.tsx';
import { SidebarHeader } from './sidebar-header.tsx';
import type { SidebarMemory } from './sidebar-memory.ts';
import { sidebarRights } from './sidebar-rights.ts';
import { pressOf } from './sidebar-rows.ts';

interface ChannelSidebarProps {
  guildId: string;
  /** The short number, when the guild shows it. */
  displayGuildId?: string;
  guildName?: string;
  /** Undefined while the guild is loading or has failed to load. */
  channels?: ChannelTree;
  /** Set when the guild failed to load. */
  onRetry?: () => Promise<unknown>;
  activeTab: string;
  activeChannelId?: string;
  guildLevel?: number;
  isOfficial: boolean;
  isOwner: boolean;
  myPermissions?: number;
  voiceChannelMembers: Observable<VoiceMembers>;
  memory: SidebarMemory;
  panelMemory: PanelMemory;
  onChannelSelect: (channel: SidebarChannel) => unknown;
  onTabChange: (tab: string) => void;
  onVoicePasswordVerified: (channelId: string, password: string) => void;
  /**
   * Asked on each channel press, but the answer only matters for voice channels, where it spares
   * the user the password prompt.
   */
  isVoicePasswordRemembered: (channelId: string) => boolean;
  /** After any change to the guild or its channels, not only after a new category. */
  onCategoryCreated: () => void;
  /** Opens the form for a new channel, in the given category if any. */
  onCreateChannel: (categoryId?: string) => void;
  onChannelDeleted: (...ids: string[]) => void;
  /** Invites to the channel, or to the guild if none is given. */
  onInvite: (channel?: SidebarChannel) => void;
  /** The user has left the guild, or dissolved it. */
  onLeaveGuild: () => void;
  onJoinRoom: EnterRoom;
  onLeaveVoice: () => Promise<void>;
  onOpenEnergySupply: () => void;
  onOpenServerLevel: () => void;
}

/**
 * A single shared array, so `rooms` keeps its identity between renders while there is no answer. A
 * literal as the default would be a new array each time.
 */
const NO_ROOMS: TeamRoom[] = [];

/** The left column of a guild's page. */
export function ChannelSidebar(props: ChannelSidebarProps) {
  const { guildId, guildName, channels, activeChannelId, isOfficial, isOwner, myPermissions } = props;
  const voice = useVoiceSource();
  // The factory is passed uncalled: React runs it for the first render only, and the same store
  // then serves the sidebar until it unmounts.
  const [armed] = useState(createArmedClick);
  // `disarm` is returned as the cleanup, not called here. Nothing happens on mount, and unmounting
  // clears a channel still waiting for its second click.
  useEffect(() => armed.disarm, [armed]);
  // The channel whose password is being asked for; undefined while no prompt is wanted.
  const [lockedChannel, setLockedChannel] = useState<SidebarChannel>();
  // Runs for official guilds only, every 5 seconds, and goes on while the page is in the
  // background.
  const { data: rooms = NO_ROOMS } = useQuery({
    ...getApiRoomsOptions({ query: { guild_id: guildId } }),
    enabled: isOfficial,
    refetchInterval: 5000,
    refetchIntervalInBackground: true,
    meta: { silent: true },
    select: (answer) => recordsOf(answer.data),
  });

  // The list does not get these rights themselves. A missing one reaches it as an undefined
  // callback, and `onOpenMenu` ignores a category's menu unless the user may manage channels.
  const rights = sidebarRights(myPermissions, isOwner);
  const currentUserId = String(useUser().data?.id ?? '');
  // Kept across renders and loaded again when the user or the guild changes, for instance once the
  // user's id arrives.
  const mute = useMemo(() => loadChannelMute(currentUserId, guildId), [currentUserId, guildId]);
  // One value for all menus, so opening one replaces another. The header's button closes whatever
  // menu is open before it can open its own.
  const [menu, setMenu] = useState<OpenMenu>();
  const dialogs = useSidebarDialogs();

  // `void` drops what the page's handler returns, so callers here do not wait for the selection to
  // finish.
  const select = useStable((channel: SidebarChannel) => void props.onChannelSelect(channel));
  // `full` is optional because text rows pass only the channel; the comparison with true turns a
  // missing flag into false. For a voice channel without a password the verdict is `arm`, and the
  // channel is selected only if `armed.press` answers that this click completes the pair.
  const press = useStable((channel: SidebarChannel, full?: boolean) => {
    // Read at the moment of the click. Being connected counts only for this very channel: a user
    // in one voice channel who presses another, locked one is still asked for its password unless
    // the page remembers it.
    const { connected, channelId } = voice.get();
    const what = pressOf(channel, {
      full: full === true,
      active: channel.id === activeChannelId,
      connected: connected && channelId === channel.id,
      remembered: props.isVoicePasswordRemembered(channel.id),
    });
    if (what === 'password') {
      // Clears a channel armed by an earlier click, so that it does not stay armed behind the
      // prompt.
      armed.disarm();
      setLockedChannel(channel);
    } else if (what === 'open' || (what === 'arm' && armed.press(channel.id))) select(channel);
  });
  // Checks the password with the server, then returns the step that enters the channel. If the
  // awaited call rejects, no `enter` is handed out, so the password is not passed on and nothing
  // is selected.
  const unlockChannel = async (channel: SidebarChannel, password: string) => {
    const path = { id: guildId, cid: channel.id };
    await answerOf(postApiGuildsByIdChannelsByCidVerify({ path, body: { password } }));
    return {
      enter() {
        // The page learns the password before it is asked to select the channel, with the refresh
        // in between. `select` is used rather than `press`, so an unlocked voice channel needs no
        // further click to arm it.
        props.onVoicePasswordVerified(channel.id, password);
        props.onCategoryCreated();
        select(channel);
      },
    };
  };

  // The hook returns the click handler for room rows and an element for its password prompt, which
  // has to be rendered, as happens at the end of the column.
  const [pressRoom, roomPasswordPrompt] = useRoomJoin({
    enter: (room) => props.onJoinRoom(room.id, room.room_name),
    onRefused: (error) => toast('error', getErrorMessage(error, '加入房间失败')),
  });

  const invite = useStable((channel: SidebarChannel) => props.onInvite(channel));
  const edit = useStable((channel: SidebarChannel) => dialogs.open({ kind: 'edit-channel', channel }));
  // Keeps one object while both callbacks stay the same. A new literal on each render would defeat
  // the memo of the row that receives it.
  const quickActions = useMemo(() => ({ invite, edit }), [invite, edit]);
  const createIn = useStable((category: SidebarCategory) => props.onCreateChannel(category.id));
  // Falsy while the channels are not loaded, which leaves the choice to the later branches. An
  // official guild never counts as empty, since it has recruit and room rows even without
  // channels.
  const isEmpty = channels && channels.topChannels.length + channels.categories.length === 0 && !isOfficial;

  return (
    <aside className="flex h-full w-60 shrink-0 flex-col bg-panel">
      <SidebarHeader
        guildName={guildName}
        displayGuildId={props.displayGuildId}
        guildLevel={props.guildLevel}
        onOpenServerLevel={props.onOpenServerLevel}
        menuOpen={menu?.kind === 'server'}
        onToggleMenu={(anchor) => setMenu(menu ? undefined : { kind: 'server', anchor })}
      />
      {isEmpty ? (
        <EmptyState title="还没有频道" className="grow">
          {rights.createChannels && (
            <Button size="s" onClick={() => props.onCreateChannel()}>
              创建频道
            </Button>
          )}
        </EmptyState>
      ) : channels ? (
        <ChannelList
          {...channels}
          activeTab={props.activeTab}
          activeChannelId={activeChannelId}
          isOfficial={isOfficial}
          rooms={filterDissolvingRooms(rooms)}
          voiceChannelMembers={props.voiceChannelMembers}
          memory={props.memory}
          muted={mute}
          armedChannel={armed}
          onPressChannel={press}
          onPressHome={select}
          onTabChange={props.onTabChange}
          onPressRoom={pressRoom}
          onOpenMenu={(wanted) => (wanted.kind !== 'category' || rights.manageChannels) && setMenu(wanted)}
          quickActions={rights.quickActions ? quickActions : undefined}
          onCreateIn={rights.createChannels ? createIn : undefined}
        />
      ) : props.onRetry ? (
        <FailedState title="频道加载失败" onRetry={props.onRetry} className="grow" />
      ) : (
        <Loading />
      )}
      <VoiceControlPanel
        guildId={guildId}
        activeChannelId={activeChannelId}
        onLeaveVoice={props.onLeaveVoice}
        onOpenEnergySupply={props.onOpenEnergySupply}
        memory={props.panelMemory}
      />

      <SidebarMenus
        menu={menu}
        onClose={() => setMenu(undefined)}
        guildId={guildId}
        guildName={guildName}
        rights={rights}
        memory={props.memory}
        mute={mute}
        dialogs={dialogs}
        onInvite={props.onInvite}
        onCreateChannel={props.onCreateChannel}
      />
      <MenuDialogs
        dialogs={dialogs}
        guildId={guildId}
        guildName={guildName}
        isOwner={isOwner}
        myPermissions={myPermissions}
        currentUserId={currentUserId}
        findChannel={(id) => channels && allChannels(channels).find((channel) => channel.id === id)}
        onRefresh={props.onCategoryCreated}
        onChannelDeleted={props.onChannelDeleted}
        onLeaveGuild={props.onLeaveGuild}
      />
      <PasswordPrompt locked={lockedChannel} onClose={() => setLockedChannel(undefined)} unlock={unlockChannel} />
      {roomPasswordPrompt}
    </aside>
  );
}

/**
 * The numbers are bar widths in units of 4 pixels, so 24 gives a bar 96 pixels wide.
 */
function Loading() {
  return (
    <div role="status" aria-label="频道加载中" className="grid grow content-start gap-5 px-4 pt-5">
      {[24, 36, 28, 32, 20, 36, 26].map((width, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the skeleton rows never change.
        <div key={place} style={{ width: width * 4 }}>
          <Skeleton />
        </div>
      ))}
    </div>
  );
}
