import { describe, expect, test } from 'vitest';
import { liveMembers } from './live-members.ts';
import { mergeMembers, sortVoiceParticipants, toParticipant } from './participants.ts';

const one = (id: number, connected_at_ms?: number, nickname = `n${id}`) =>
  toParticipant({ user_id: id, connected_at_ms, nickname });
const ids = (people: { id: string }[]) => people.map(({ id }) => id);

describe('voice participants', () => {
  test('a member has a display name and its mute flags', () => {
    const member = { user_id: 7, uid: 70, nickname: '  ', connected_at: 5, self_mute: false, server_mute: true };
    expect(toParticipant(member)).toMatchObject({
      id: '7',
      name: '7',
      connectedAt: 5,
      isMuted: true,
      isDeafened: false,
    });
  });

  test('earlier arrivals come first, those without a time last and by id as text', () => {
    expect(ids(sortVoiceParticipants([one(45), one(1, 9), one(123, 0), one(2, 3)]))).toEqual(['2', '1', '123', '45']);
  });

  test('merging the service’s list keeps newly arrived members and known names', () => {
    const shown = [one(1, 1), one(2, 2), one(3, 3)];
    const merged = mergeMembers([one(1, 1, ''), one(4, 4)], shown, new Set(['1', '3']));
    expect(merged.map(({ name }) => name)).toEqual(['n1', 'n3', 'n4']);
  });

  test('the connection’s entries override polled ones, and the user has their local state', () => {
    const remote = (userId: string) => ({ userId, audioAvailable: true });
    const live = {
      participants: [{ ...one(1, 5), isSpeaking: true, isMuted: false, selfMute: false }, one(3, 1, '')],
      remoteUsers: [remote('1'), remote('2'), remote('3'), remote('1')],
      micOn: false,
      speakerOn: true,
    };
    const muted = toParticipant({ user_id: 1, nickname: '阿飞', connected_at_ms: 5, self_mute: true });
    const shown = liveMembers(live, [muted, one(3, 1, '小满'), one(4, 2)], { id: 7, nickname: ' 夜航船 ' });
    expect(shown.map(({ id, name }) => `${id} ${name}`)).toEqual(['3 小满', '1 n1', '2 2', '7 夜航船']);
    expect(shown[1]).toMatchObject({ isSpeaking: true, isMuted: false, selfMute: false, audioAvailable: true });
    expect(shown[3]).toMatchObject({ isMuted: true, selfMute: true, isDeafened: false });
  });

  test.each([true, false])('a server mute comes from the page’s list: %s', (serverMute) => {
    const old = { ...one(1, 5), serverMute: !serverMute, isMuted: !serverMute };
    const live = {
      participants: [old],
      remoteUsers: [{ userId: '1', audioAvailable: true }],
      micOn: true,
      speakerOn: true,
    };
    expect(liveMembers(live, [{ ...one(1, 5), serverMute }])).toMatchObject([{ serverMute, isMuted: serverMute }]);
  });
});
