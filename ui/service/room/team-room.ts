/** Team-up rooms: short-lived voice rooms that a player opens for one game. */
import { answerOf } from '../client.ts';
import { getApiRoomsQueryKey, postApiRoomsByIdJoin, postApiRoomsByIdLeave } from '../operations/rooms.ts';
import { queryClient } from '../query-client.ts';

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

/** The service counts the user in that room already. */
export const isAlreadyInRoom = (error: unknown): boolean => Object(error).code === 50006;

/** After a change to any room: every list that is shown loads anew. */
export const refreshRooms = (): Promise<void> => queryClient.invalidateQueries({ queryKey: getApiRoomsQueryKey() });

/**
 * Takes a seat in a room. Who then doesn't get in, because they would rather stay in another call, gives it back:
 * `const giveBack = await takeRoomSeat(room.id); if (!(await enter(room.id, room.room_name))) await giveBack();`
 */
export async function takeRoomSeat(id: string, password?: string): Promise<() => Promise<void>> {
  try {
    await answerOf(postApiRoomsByIdJoin({ path: { id }, body: password ? { password } : undefined }));
  } catch (error) {
    if (isAlreadyInRoom(error)) return async () => {};
    throw error;
  }
  void refreshRooms();
  return async () => {
    // What the service still counts ends there by itself.
    await postApiRoomsByIdLeave({ path: { id } }).catch(() => {});
    await refreshRooms();
  };
}
