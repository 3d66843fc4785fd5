/*
 * Pins room numbers to literals, because clients with different hashes would never meet, and
 * checks that the guild matters only without the `room_` prefix.
 */
import { expect, test } from 'vitest';
import { channelToRoomId, computeTRTCRoomId, hashToRoomId } from './formats.ts';

test('hashToRoomId gives every client the same room number', () => {
  expect(hashToRoomId('abc')).toBe(440920331);
  expect(hashToRoomId('')).toBe(2166136261);
  expect(channelToRoomId('1', '2')).toBe(1629798560);
  expect(computeTRTCRoomId('1', 'room_7')).toBe(computeTRTCRoomId('2', 'room_7'));
  expect(computeTRTCRoomId('1', '7')).not.toBe(computeTRTCRoomId('2', '7'));
});
