/** Team-up rooms: short-lived voice rooms that a player opens for one game. */
import { systemClock } from '../../kit/flow.ts';
import { answerOf } from '../client.ts';
import { getApiRoomsQueryKey, postApiRoomsByIdJoin, postApiRoomsByIdLeave } from '../operations/rooms.ts';
import { queryClient } from '../query-client.ts';
import { RoomSeats } from './room-seats.ts';

export interface TeamRoom {
  /** Begins with "room_"; also the room's channel id and that of its chat group. */
  id: string;
  /** "开黑房" stands in for a missing one. */
  room_name?: string;
  description?: string;
  game?: string;
  game_id?: number;
  game_cover_url?: string;
  guild_id?: string;
  tags?: string[];
  current_players?: number;
  /** 5 when absent. */
  max_players?: number;
  owner_id?: number;
  owner_nickname?: string;
  owner_avatar?: string;
  /** Needs the room's four digits. */
  is_private?: boolean;
  /** Only for those inside. */
  password?: string;
  /** Whether the signed-in user has already given the password, and whether they are inside. */
  verified?: boolean;
  joined?: boolean;
  members?: { user_id: number; uid?: number; nickname?: string; avatar?: string }[];
}

export interface RoomFilter {
  guild_id?: string;
  exclude_full?: boolean;
  /** Its name. */
  game?: string;
  tags?: string[];
  status?: number;
}

/** Joins the voice of a room in which the user has a seat and shows it. Answers whether they got in. */
export type EnterRoom = (roomId: string, roomName?: string) => Promise<boolean>;

/** The room of a companion order, which no screen joins first: it lets in whom the service has registered there. */
export const isOrderRoom = (id: string): boolean => id.startsWith('room_order_');

/** After a change to any room: every list that is shown loads anew. */
export const refreshRooms = (): Promise<void> => queryClient.invalidateQueries({ queryKey: getApiRoomsQueryKey() });

/** Every other request about a seat waits for the answer; a dead connection gives none for minutes. */
const seatRequest = (id: string) => ({ path: { id }, signal: AbortSignal.timeout(10_000) });

/** This window's seats. Screens use `takeRoomSeat`, and never join or leave a room at the service themselves. */
export const roomSeats = new RoomSeats({
  join(id, password) {
    const body = password ? { password } : isOrderRoom(id) ? {} : undefined;
    return answerOf(postApiRoomsByIdJoin({ ...seatRequest(id), body }));
  },
  leave: (id) => answerOf(postApiRoomsByIdLeave(seatRequest(id))),
  onChanged: () => void refreshRooms(),
  clock: systemClock,
});

/**
 * Takes a seat in a room. Who then doesn't get in, because they would rather stay in another call, gives it back:
 * `const giveBack = await takeRoomSeat(room.id); if (!(await enter(room.id, room.room_name))) await giveBack();`
 */
export const takeRoomSeat = (id: string, password?: string): Promise<() => Promise<void>> =>
  roomSeats.take(id, password);
