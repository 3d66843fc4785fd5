/*
 * Declares the operations on team-up rooms: listing, creating, reading, changing and deleting
 * them, and the actions of the people in one. The list alone has query options and a key. The
 * actions go to paths below the room's id, and their answers carry no declared type.
 */
import { del, get, optionsOf, patch, post, queryKeyOf } from '../operation.ts';
import type { RoomFilter, TeamRoom } from '../room/team-room.ts';

export const getApiRooms = get<TeamRoom[], RoomFilter>()('/api/rooms');
export const getApiRoomsOptions = optionsOf(getApiRooms);
export const getApiRoomsQueryKey = queryKeyOf(getApiRooms);
/**
 * Creating or reading a room may give null or undefined instead of a `TeamRoom`, so check before
 * using its id.
 */
export const postApiRooms = post<TeamRoom | null | undefined, Partial<TeamRoom>>()('/api/rooms');
export const getApiRoomsById = get<TeamRoom | null | undefined>()('/api/rooms/{id}');
export const patchApiRoomsById = patch<unknown, Partial<TeamRoom>>()('/api/rooms/{id}');
export const deleteApiRoomsById = del()('/api/rooms/{id}');
/**
 * The body may be undefined as a whole, or present without a password.
 */
export const postApiRoomsByIdJoin = post<unknown, { password?: string } | undefined>()('/api/rooms/{id}/join');
export const postApiRoomsByIdKick = post<unknown, { user_id: number }>()('/api/rooms/{id}/kick');
export const postApiRoomsByIdLeave = post()('/api/rooms/{id}/leave');
export const postApiRoomsByIdReady = post<unknown, unknown>()('/api/rooms/{id}/ready');
export const postApiRoomsByIdStart = post()('/api/rooms/{id}/start');
