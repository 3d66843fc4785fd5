// The guild page's actions: selecting a channel or a room, leaving a call, and handling a deleted channel.
import { debug } from '../../kit/debug.ts';
import type { Observable } from '../../kit/store.ts';
import { getErrorMessage } from '../../service/client.ts';
import { ChannelKind } from '../../service/guild/guild.ts';
import {
  guildKey,
  guildMembershipQuery,
  guildQuery,
  refreshGuild,
  refreshGuildLists,
} from '../../service/guild/guild-queries.ts';
import { getApiRoomsQueryKey } from '../../service/operations/rooms.ts';
import { queryClient } from '../../service/query-client.ts';
import {
  clearRoomDissolving,
  markRoomDissolving,
  removeRoomFromListCache,
  shouldOptimisticallyDissolveRoom,
} from '../../service/room/dissolving-rooms.ts';
import { type EnterRoom, refreshRooms, roomSeats } from '../../service/room/team-room.ts';
import { currentUserQuery } from '../../service/session/current-user.ts';
import { toast } from '../../service/window/toast-store.ts';
import { isRoomChannel } from '../../voice/rtc/formats.ts';
import { isVoiceSwitchCancelled, type VoiceContextValue } from '../../voice/voice.ts';
import { CHANNEL_TAB_MAP, channelTree, firstTextChannel, type SidebarChannel } from '../channel-tree.ts';
import type { GuildVoice } from './guild-voice.ts';

interface GuildVisitDeps {
  voice: Observable<VoiceContextValue>;
  members: Pick<GuildVoice, 'refreshChannel'>;
  /** The voice channel passwords that the user has entered, by channel id. */
  passwords: Map<string, string>;
  /** The channel, room or tab that the page shows; undefined once it shows another guild. */
  shown: () => string | undefined;
  /** Navigates to a channel, room or tab. */
  open: (target: string) => Promise<unknown>;
}

export class GuildVisit {
  readonly guildId: string;
  readonly #deps: GuildVisitDeps;
  /** The channel to return to after a call. */
  lastTextChannel?: string;

  constructor(guildId: string, deps: GuildVisitDeps) {
    this.guildId = guildId;
    this.#deps = deps;
  }

  /** Ignores a late call once the user has switched guilds. */
  readonly open = async (target: string): Promise<void> => {
    if (this.#deps.shown() !== undefined) await this.#deps.open(target);
  };

  readonly selectGuildChannel = async (channel: SidebarChannel): Promise<void> => {
    const { voice, passwords } = this.#deps;
    const { id, name, type, hasPassword, audioQuality } = channel;
    if (type !== ChannelKind.voice) return this.open(id);
    const membership = queryClient.getQueryData(guildMembershipQuery(this.guildId).queryKey);
    if (!membership?.is_member) return toast('error', '请先加入服务器后再使用语音频道');
    void this.open(id);
    try {
      await voice.get().joinVoice(this.guildId, id, name, passwords.get(id), audioQuality);
    } catch (error) {
      if (isVoiceSwitchCancelled(error)) return;
      const message = getErrorMessage(error, '加入语音频道失败');
      if (hasPassword && message.includes('密码')) passwords.delete(id);
      toast('error', message);
    }
  };

  readonly joinRoomFromPage: EnterRoom = async (roomId, roomName) => {
    try {
      await this.#deps.voice.get().joinVoice(this.guildId, roomId, roomName || '开黑房');
    } catch (error) {
      if (!isVoiceSwitchCancelled(error)) toast('error', getErrorMessage(error, '加入房间失败'));
      return false;
    }
    await this.open(roomId);
    return true;
  };

  readonly leaveVoiceFromChannelPage = async (): Promise<void> => {
    const { voice, members, shown } = this.#deps;
    const { channelId, guildId, leaveVoice } = voice.get();
    const isShown = () => channelId === null || shown() === channelId;
    const leave = () =>
      leaveVoice().then(
        () => true,
        (error) => {
          debug('[Channel] 退出语音失败:', error);
          toast('error', '退出语音同步失败，可能需要重新进入');
          return false;
        },
      );

    if (channelId && isRoomChannel(channelId)) {
      const dissolves = dissolveRoom(channelId);
      if (dissolves && isShown()) await this.open(CHANNEL_TAB_MAP.recruit);
      const left = await leave();
      void refreshRooms().finally(() => dissolves && clearRoomDissolving(channelId));
      if (left && !dissolves) toast('success', '已退出房间');
      if (isShown()) await this.open(CHANNEL_TAB_MAP.recruit);
      return;
    }

    await leave();
    if (channelId && guildId === this.guildId) await members.refreshChannel(channelId);
    const next = this.lastTextChannel ?? this.#firstTextChannel();
    if (next && isShown()) await this.open(next);
  };

  /** Leaves the guild's voice channel once the user is no longer a member. Team-up rooms need no membership. */
  async leaveStrandedCall(): Promise<void> {
    const { connected, guildId, channelId, leaveVoice } = this.#deps.voice.get();
    if (!connected || guildId !== this.guildId || isRoomChannel(channelId)) return;
    debug('[Channel] 预览模式检测到僵尸语音连接，主动清理:', channelId);
    await leaveVoice().catch((error) => debug('[Channel] 退出语音失败:', error));
  }

  readonly handleChannelCreated = async (channel: SidebarChannel): Promise<void> => {
    const request = roomSeats.request();
    await refreshGuild(this.guildId);
    // Skip this once the user has left the page or their call: selecting a voice channel would join it.
    if (this.#deps.shown() !== undefined && !request.aborted) await this.selectGuildChannel(channel);
  };

  /** A call in a deleted channel ends, whichever channel is shown. */
  readonly handleChannelDeleted = async (...ids: string[]): Promise<void> => {
    const { voice, shown } = this.#deps;
    const isDeleted = (id?: string | null) => ids.includes(id ?? '');
    if (isDeleted(this.lastTextChannel)) this.lastTextChannel = undefined;
    const { channelId, leaveVoice } = voice.get();
    await Promise.all([
      refreshGuild(this.guildId),
      isDeleted(channelId) && leaveVoice().catch((error) => debug('[Channel] 退出语音失败:', error)),
    ]);
    if (isDeleted(shown())) await this.open(this.#firstTextChannel(ids) ?? CHANNEL_TAB_MAP.recruit);
  };

  /** Cleans up after the user has left or dissolved the guild. `goAway` navigates to another page. */
  async handleGuildLeft(goAway: () => Promise<unknown>): Promise<void> {
    const { guildId, leaveVoice } = this.#deps.voice.get();
    if (guildId === this.guildId) {
      await leaveVoice().catch((error) => debug('[Channel] 退出语音失败:', error));
    }
    await refreshGuildLists();
    if (this.#deps.shown() !== undefined) await goAway();
    // Only after navigating: a screen that still uses these queries would refetch them.
    queryClient.removeQueries({ queryKey: guildMembershipQuery(this.guildId).queryKey });
    queryClient.removeQueries({ queryKey: guildKey(this.guildId) });
  }

  #firstTextChannel(except?: string[]): string | undefined {
    const guild = queryClient.getQueryData(guildQuery(this.guildId).queryKey);
    return guild && firstTextChannel(channelTree(guild), except)?.id;
  }
}

/** Optimistically removes a room from every list if its owner leaves as the last player. Returns whether it did. */
function dissolveRoom(roomId: string): boolean {
  const lists = { queryKey: getApiRoomsQueryKey() };
  const answers = queryClient.getQueriesData<{ data: { id: string }[] }>(lists).map(([, answer]) => answer);
  const user = queryClient.getQueryData(currentUserQuery.queryKey)?.data;
  if (!shouldOptimisticallyDissolveRoom(answers, roomId, String(user?.id ?? ''))) return false;
  markRoomDissolving(roomId);
  queryClient.setQueriesData<(typeof answers)[number]>(lists, (answer) => removeRoomFromListCache(answer, roomId));
  toast('success', '已退出房间');
  return true;
}
