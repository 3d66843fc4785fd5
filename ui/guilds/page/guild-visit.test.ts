// @vitest-environment happy-dom
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { createStore } from '../../kit/store.ts';
import { readGuild } from '../../service/guild/guild.ts';
import { guildMembershipQuery, guildQuery } from '../../service/guild/guild-queries.ts';
import { getApiRoomsOptions } from '../../service/operations/rooms.ts';
import { queryClient } from '../../service/query-client.ts';
import { filterDissolvingRooms } from '../../service/room/dissolving-rooms.ts';
import { roomSeats } from '../../service/room/team-room.ts';
import { setUser } from '../../service/session/current-user.ts';
import { toasts } from '../../service/window/toast-store.ts';
import { initialVoiceState, type VoiceContextValue } from '../../voice/voice.ts';
import { toSidebarChannel } from '../channel-tree.ts';
import { GuildVisit } from './guild-visit.ts';

const guild = readGuild({
  id: 'g',
  categories: [
    {
      id: 'c',
      children: [
        { id: 'chat', type: 0 },
        { id: 'other', type: 0 },
        { id: 'talk', type: 1 },
      ],
    },
  ],
});

/** A visit to the guild, with the user's voice in `channelId` and the page at `shown`. */
function visitWith(channelId: string | null, shown = channelId ?? 'talk', connected = channelId !== null) {
  const at: { shown?: string } = { shown };
  const joinVoice = vi.fn(async () => {});
  const leaveVoice = vi.fn(async () => {});
  const state = { ...initialVoiceState, connected, guildId: 'g', channelId, joinVoice, leaveVoice };
  const passwords = new Map([['talk', '1234']]);
  const visit = new GuildVisit('g', {
    voice: createStore(state as unknown as VoiceContextValue),
    members: { refreshChannel: async () => {} },
    passwords,
    shown: () => at.shown,
    async open(target) {
      at.shown = target;
    },
  });
  return { visit, at, joinVoice, leaveVoice, passwords };
}

const said = () => toasts.get().map(({ message }) => message);

beforeEach(() => {
  toasts.set([]);
  queryClient.clear();
  queryClient.setQueryData(guildQuery('g').queryKey, guild);
  queryClient.setQueryData(guildMembershipQuery('g').queryKey, { is_member: true, nickname: '' });
  setUser({ id: 7, nickname: '夜航船' });
});

describe('GuildVisit', () => {
  test('forgets a wrong password, shows no toast for a declined switch, and keeps non-members out', async () => {
    const talk = { ...toSidebarChannel({ id: 'talk', name: '密谈室', type: 1 }), hasPassword: true };
    const { visit, joinVoice, passwords, at } = visitWith(null, 'chat');
    joinVoice.mockRejectedValueOnce({ cancelled: true });
    await visit.selectGuildChannel(talk);
    expect(joinVoice).toHaveBeenCalledWith('g', 'talk', '密谈室', '1234', 64);
    expect([at.shown, said()]).toEqual(['talk', []]);

    joinVoice.mockRejectedValueOnce({ message: '频道密码错误' });
    await visit.selectGuildChannel(talk);
    expect([passwords.size, said()]).toEqual([0, ['频道密码错误']]);

    queryClient.setQueryData(guildMembershipQuery('g').queryKey, { is_member: false, nickname: '' });
    await visit.selectGuildChannel(talk);
    expect(said().at(-1)).toBe('请先加入服务器后再使用语音频道');
    expect(joinVoice).toHaveBeenCalledTimes(2);
  });

  test('returns to the last text channel after a call, unless the user has navigated elsewhere', async () => {
    const first = visitWith('talk');
    await first.visit.leaveVoiceFromChannelPage();
    expect(first.at.shown).toBe('chat');

    const again = visitWith('talk');
    again.visit.lastTextChannel = 'other';
    await again.visit.leaveVoiceFromChannelPage();
    expect(again.at.shown).toBe('other');

    const away = visitWith('talk');
    away.leaveVoice.mockImplementation(async () => {
      away.at.shown = 'recruit';
    });
    await away.visit.leaveVoiceFromChannelPage();
    expect(away.at.shown).toBe('recruit');

    const inAnotherGuild = visitWith(null);
    inAnotherGuild.joinVoice.mockImplementation(async () => {
      inAnotherGuild.at.shown = undefined;
    });
    await inAnotherGuild.visit.joinRoomFromPage('room_1');
    expect(inAnotherGuild.joinVoice).toHaveBeenCalledWith('g', 'room_1', '开黑房');
    expect(inAnotherGuild.at.shown).toBeUndefined();
  });

  test('removes a room when its owner leaves last, and restores it if the service still has it', async () => {
    const room = { id: 'room_1', owner_id: 7, current_players: 1 };
    const lists = getApiRoomsOptions({ query: { guild_id: 'g' } }).queryKey;
    queryClient.setQueryData(lists, { code: 0, data: [room] });
    const { visit, at, leaveVoice } = visitWith('room_1');
    leaveVoice.mockImplementation(async () => {
      expect([at.shown, said(), filterDissolvingRooms([room])]).toEqual(['recruit', ['已退出房间'], []]);
      expect(queryClient.getQueryData(lists)?.data).toEqual([]);
      throw new Error('offline');
    });
    await visit.leaveVoiceFromChannelPage();
    expect(said()).toEqual(['已退出房间', '退出语音同步失败，可能需要重新进入']);
    await vi.waitFor(() => expect(filterDissolvingRooms([room])).toEqual([room]));

    toasts.set([]);
    const guest = visitWith('room_2');
    guest.leaveVoice.mockRejectedValue(new Error('offline'));
    await guest.visit.leaveVoiceFromChannelPage();
    expect(said()).toEqual(['退出语音同步失败，可能需要重新进入']);
    expect(guest.at.shown).toBe('recruit');
  });

  test('opens another channel when the open one is deleted', async () => {
    const { visit, at } = visitWith(null, 'chat');
    await visit.handleChannelDeleted('other');
    expect(at.shown).toBe('chat');
    await visit.handleChannelDeleted('chat');
    expect(at.shown).toBe('other');
    await visit.handleChannelDeleted('chat', 'other');
    expect(at.shown).toBe('recruit');
  });

  test('deleting a voice channel ends the call in it, also while another channel is shown', async () => {
    const { visit, at, leaveVoice } = visitWith('talk', 'chat');
    await visit.handleChannelDeleted('other');
    expect(leaveVoice).not.toHaveBeenCalled();
    await visit.handleChannelDeleted('talk');
    expect([leaveVoice.mock.calls.length, at.shown]).toEqual([1, 'chat']);
  });

  test('a voice channel is not joined if the user leaves their call while it is created', async () => {
    const { visit, joinVoice } = visitWith('talk');
    const creating = visit.handleChannelCreated(toSidebarChannel({ id: 'new', name: '新语音', type: 1 }));
    roomSeats.request();
    await creating;
    expect(joinVoice).not.toHaveBeenCalled();
  });

  test('late responses neither join voice nor navigate once the user has switched guilds', async () => {
    const { visit, at, joinVoice } = visitWith(null);
    const goAway = vi.fn(async () => {});
    at.shown = undefined;
    await visit.handleChannelCreated(toSidebarChannel({ id: 'new', name: '新语音', type: 1 }));
    await visit.handleGuildLeft(goAway);
    expect([joinVoice.mock.calls, goAway.mock.calls]).toEqual([[], []]);
  });

  test('leaves the call of a guild that the user leaves, even during an outage', async () => {
    const { visit, leaveVoice } = visitWith('talk', 'talk', false);
    await visit.handleGuildLeft(async () => {});
    expect(leaveVoice).toHaveBeenCalledOnce();
  });
});
