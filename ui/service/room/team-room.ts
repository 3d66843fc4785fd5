/** Team-up rooms: short-lived voice rooms that a player opens for one game. */
import { systemClock } from '../../kit/flow.ts';
import { recordsOf } from '../../kit/record.ts';
import { answerOf } from '../client.ts';
import {
  getApiRooms,
  getApiRoomsQueryKey,
  postApiRooms,
  postApiRoomsByIdJoin,
  postApiRoomsByIdLeave,
} from '../operations/rooms.ts';
import { queryClient } from '../query-client.ts';
import { createOnce } from '../send-once.ts';
import { currentUserQuery } from '../session/current-user.ts';
import { type GiveBack, RoomSeats } from './room-seats.ts';

export interface TeamRoom {
  /** Begins with "room_"; also the room's channel id and that of its chat group. */
  id: string;
  /** Shown as "开黑房" when missing. */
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
  /** Requires the room's four-digit password. */
  is_private?: boolean;
  /** Sent only to the room's members. */
  password?: string;
  /** Whether the signed-in user has already given the password, and whether they are inside. */
  verified?: boolean;
  joined?: boolean;
  members?: { user_id: number; uid?: number; nickname?: string; avatar?: string }[];
}

export interface RoomFilter {
  guild_id?: string;
  exclude_full?: boolean;
  /** The game's name. */
  game?: string;
  tags?: string[];
  status?: number;
}

/** Joins the voice of a room in which the user has a seat, and shows it. Resolves to whether that succeeded. */
export type EnterRoom = (roomId: string, roomName?: string) => Promise<boolean>;

/** A companion order's room. No screen takes a seat first: the user is registered with the service instead. */
export const isOrderRoom = (id: string): boolean => id.startsWith('room_order_');

/** Call after changing any room: refetches every visible room list. */
export const refreshRooms = (): Promise<void> => queryClient.invalidateQueries({ queryKey: getApiRoomsQueryKey() });

export function createRoom(body: Partial<TeamRoom>): Promise<TeamRoom | null | undefined> {
  const lists = queryClient.getQueriesData<{ data?: unknown }>({ queryKey: getApiRoomsQueryKey() });
  const earlier = new Set(lists.flatMap(([, answer]) => recordsOf(answer?.data).map(({ id }) => id)));
  return createOnce(
    () => answerOf(postApiRooms({ body })),
    async () => {
      const rooms = recordsOf(await answerOf(getApiRooms({ query: { guild_id: body.guild_id } })));
      const owner = queryClient.getQueryData(currentUserQuery.queryKey)?.data.id;
      return rooms.find(
        ({ id, owner_id, room_name }) =>
          owner && owner_id === owner && room_name === body.room_name && !earlier.has(id),
      );
    },
  );
}

/** With a timeout: seat requests are serialised, and a dead connection would block them for minutes. */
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
 * Takes a seat in a room, unless the user asks for anything else meanwhile. Release it if the user then doesn't enter,
 * for example to stay in another call: `const giveBack = await takeRoomSeat(room.id); if (giveBack && !(await
 * enter(room.id, room.room_name))) await giveBack();`
 */
export const takeRoomSeat = (id: string, password?: string): Promise<GiveBack | undefined> =>
  roomSeats.take(id, password);
