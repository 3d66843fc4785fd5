import { describe, expect, test } from 'vitest';
import {
  clearRoomDissolving,
  filterDissolvingRooms,
  markRoomDissolving,
  removeRoomFromListCache,
  shouldOptimisticallyDissolveRoom,
} from './dissolving-rooms.ts';

const mine = { id: 'room_1', owner_id: 7, current_players: 1 };
const full = { id: 'room_2', owner_id: 7, current_players: 2 };
const answer = { code: 0, data: [mine, full] };

describe('dissolving rooms', () => {
  test('a dissolving room stays out of the lists until it is cleared', () => {
    expect(filterDissolvingRooms(answer.data)).toBe(answer.data);
    markRoomDissolving('room_1');
    expect(filterDissolvingRooms([mine, full, {}])).toEqual([full, {}]);
    clearRoomDissolving('room_1');
    expect(filterDissolvingRooms(answer.data)).toBe(answer.data);

    expect(removeRoomFromListCache(answer, 'room_1')).toEqual({ code: 0, data: [full] });
    expect(removeRoomFromListCache(answer, 'room_3')).toBe(answer);
  });

  test.each([
    ['its owner alone', 'room_1', '7', true],
    ['with another player', 'room_2', '7', false],
    ['another user', 'room_1', '8', false],
    ['a room that no list holds', 'room_3', '7', false],
    ['nobody', 'room_1', '', false],
  ])('leaving dissolves a room: %s', (_who, roomId, userId, dissolves) => {
    expect(shouldOptimisticallyDissolveRoom([undefined, answer], roomId, userId)).toBe(dissolves);
  });
});
