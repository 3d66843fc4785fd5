// @vitest-environment happy-dom
import { describe, expect, test, vi } from 'vitest';
import { fakeClock } from '../../kit/fake-clock.ts';
import { createStore } from '../../kit/store.ts';
import { TYPES } from '../../messaging/session/sdk.ts';
import type { VoiceMember } from '../../service/guild/voice-member.ts';
import { createGuildVoice, guildVoiceBroadcastGroup } from './guild-voice.ts';

describe('guildVoiceBroadcastGroup', () => {
  test.each([
    ['1', 'gv_44'],
    ['100', 'gv_12'],
    ['abc', 'gv_31'],
  ])('maps guild %s to the group %s', (id, group) => expect(guildVoiceBroadcastGroup(id)).toBe(group));
});

const people = (...ids: number[]): VoiceMember[] => ids.map((user_id) => ({ user_id, connected_at_ms: user_id }));

function setUp() {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.spyOn(console, 'info').mockImplementation(() => {});
  const clock = fakeClock();
  const readiness = createStore(true);
  const joinGroup = vi.fn(async () => ({ data: { status: 'JoinedSuccess' } }));
  let receive: (messages: unknown[]) => void = () => {};
  /** The service's responses by channel; a promise delays the response. */
  const lists: Record<string, VoiceMember[] | Promise<VoiceMember[]>> = {};
  const read = vi.fn(async (id: string) => {
    if (!lists[id]) throw new Error(id);
    return lists[id];
  });
  const voice = createGuildVoice('1', {
    read,
    clock,
    im: {
      readiness,
      getIM: () => ({ joinGroup }) as never,
      onIMReady: (listener) => {
        listener();
        return () => {};
      },
      onIMEvent: (_, handler) => {
        receive = handler as never;
        return () => {};
      },
    },
  });
  const tell = (news: object, to = 'gv_44', from = 'administrator') => {
    const data = { msg_type: 'voice.members_update', guild_id: '1', channel_id: 'a', ...news };
    receive([{ type: TYPES.MSG_CUSTOM, to, from, payload: { data: JSON.stringify(data) } }]);
  };
  const shown = () => Object.fromEntries([...voice.get()].map(([id, list]) => [id, list?.map((one) => one.id).join()]));
  return { clock, readiness, joinGroup, lists, read, voice, tell, shown, stop: voice.start() };
}

describe('the voice member lists of a guild', () => {
  test('polls every channel every 15 s, and keeps the previous list when a request fails', async () => {
    const { clock, lists, read, voice, shown, stop, joinGroup } = setUp();
    Object.assign(lists, { a: people(2, 1), b: people(3), c: [] });
    voice.setChannels(['a', 'b', 'c']);
    await clock.pass(0);
    expect(shown()).toEqual({ a: '1,2', b: '3', c: '' });
    const [before] = [voice.get().get('a')];

    Object.assign(lists, { b: undefined, c: people(4) });
    await clock.pass(15_000);
    expect(shown()).toEqual({ a: '1,2', b: '3', c: '4' });
    expect(voice.get().get('a')).toBe(before);

    voice.setChannels([]);
    expect(shown()).toEqual({});
    read.mockClear();
    await clock.pass(60_000);
    expect(read).not.toHaveBeenCalled();
    expect(joinGroup).toHaveBeenCalledOnce();
    stop();
    expect(clock.waiting).toBe(0);
  });

  test('applies pushed updates at once, in version order, and drops responses requested before them', async () => {
    const { clock, lists, voice, tell, shown } = setUp();
    let answer = (_: VoiceMember[]) => {};
    lists.a = new Promise((resolve) => {
      answer = resolve;
    });
    voice.setChannels(['a']);
    tell({ members: people(5) });
    expect(shown()).toEqual({ a: '5' });
    lists.a = people(5, 6);
    answer(people(9));
    await clock.pass(0);
    expect(shown()).toEqual({ a: '5,6' });

    const heard = (news: object, to?: string) => {
      tell({ members: people(8), ...news }, to);
      const now = shown().a;
      tell({ members: people(5), snapshot_version: 1000 + Number(Object(news).snapshot_version ?? 0) });
      return now === '8';
    };
    expect(heard({ snapshot_version: '7' })).toBe(true);
    expect(heard({ snapshot_version: 7 })).toBe(false);
    expect(heard({})).toBe(false);
    expect(heard({ snapshot_version: 1.5 })).toBe(false);
    expect(heard({ snapshot_version: 5000, guild_id: 1 })).toBe(false);
    expect(heard({ snapshot_version: 9000 }, 'gv_1')).toBe(false);
    expect(heard({ snapshot_version: 99_000 })).toBe(true);
  });

  test('continues with the next channel when a request times out', async () => {
    const { clock, lists, voice, shown } = setUp();
    Object.assign(lists, { a: new Promise(() => {}), b: people(3) });
    voice.setChannels(['a', 'b']);
    await clock.pass(10_000);
    expect(shown()).toEqual({ a: undefined, b: '3' });
  });

  test('accepts snapshots from the service only, and drops malformed members', () => {
    const { voice, tell, shown } = setUp();
    voice.setChannels(['a']);
    tell({ members: people(666), snapshot_version: 2 ** 50 }, 'gv_44', '1002');
    tell({ members: [null, 'x', { user_id: {} }, { user_id: 5, nickname: 7, avatar: [] }], snapshot_version: 1 });
    expect(shown()).toEqual({ a: '5' });
  });
});
