// @vitest-environment happy-dom
import { describe, expect, test, vi } from 'vitest';
import { type IMMessage, TYPES } from '../../messaging/session/sdk.ts';
import { queryClient } from '../../service/query-client.ts';
import { participantStatus } from '../tiles/participant-status.ts';
import { roomDetailQuery } from './room-detail.ts';
import { readRoomEvents, roomEventText } from './room-events.ts';
import { buildRoomParticipantList } from './room-participants.ts';

/**
 * Only user 7 has a known name, so events about user 8 show the fallback.
 */
const names = new Map([['7', '阿飞']]);

describe('room events', () => {
  // Each row holds the sender, the event, the expected text and whether the room is refetched. The
  // nickname {} isn't text, so the name comes from the map. In the last row an ordinary member
  // sends an owner change: it gives no line but still causes a refetch.
  test.each([
    ['administrator', { msg_type: 'room.member_joined', user_id: 7, nickname: '小满' }, '小满 来了', true],
    ['administrator', { msg_type: 'room.member_left', user_id: 8 }, '某位成员 离开了', true],
    ['administrator', { msg_type: 'room.ready_changed', user_id: 7, ready: true }, '阿飞 已准备', false],
    ['administrator', { msg_type: 'room.ready_changed', user_id: 7, nickname: {} }, '阿飞 取消了准备', false],
    ['administrator', { msg_type: 'room.password_changed' }, '房间密码已修改', true],
    ['administrator', { msg_type: 'room.unknown' }, '', false],
    ['administrator', 'no record', '', false],
    ['1002', { msg_type: 'room.owner_transferred', new_owner_id: 1002 }, '', true],
  ])('from %s, %j reads "%s" and reloads: %s', (from, event, text, reloads) => {
    // The cast allows a message with just the fields that the parser reads.
    const message = { from, type: TYPES.MSG_CUSTOM, payload: { data: JSON.stringify(event) } } as IMMessage;
    const { lines, roomChanged } = readRoomEvents([message]);
    // Joining an empty list gives '', so an expected '' means that no line was made.
    expect([lines.map((line) => roomEventText(line, names)).join(), roomChanged]).toEqual([text, reloads]);
  });
});

test('a room that is read again without an answer keeps its record, and so what its owner is editing', async () => {
  // The first fetch answers with a record and the second with null.
  const answers = [{ room_name: '开黑' }, null];
  vi.stubGlobal('fetch', async () => Response.json({ code: 0, data: answers.shift() }));
  // With staleTime 0 the second pass fetches again instead of using the cached record.
  for (const _ of [1, 2]) await queryClient.query({ ...roomDetailQuery('room_1'), staleTime: 0 });
  expect(queryClient.getQueryData(roomDetailQuery('room_1').queryKey)).toEqual({ room_name: '开黑' });
  vi.unstubAllGlobals();
});

describe('room participants', () => {
  const person = (id: string) => ({ id, name: `n${id}`, avatar: '' });
  // Lists the given ids as the engine's participants and returns each name with its status. The
  // user has id 1 and a closed microphone; user 7 is remote and has no audio yet.
  const shown = (...ids: string[]) => {
    const remoteUsers = [{ userId: '7', audioAvailable: false }];
    const live = { participants: ids.map(person), remoteUsers, micOn: false, localSpeaking: false };
    const list = buildRoomParticipantList(live, names, { id: 1, nickname: '我' });
    return list.map((one) => `${one.name} ${participantStatus(one).text}`);
  };

  test('lists the user first until the engine includes them, then in the engine’s order', () => {
    // The engine doesn't list user 1 here, so the entry is added in front under the user's
    // nickname.
    expect(shown('7')).toEqual(['我 已闭麦', '阿飞 连接中']);
    // Now the engine lists user 1, so both its position and its name n1 are kept.
    expect(shown('7', '1')).toEqual(['阿飞 连接中', 'n1 已闭麦']);
  });
});
