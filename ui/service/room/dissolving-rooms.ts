// A team-up room is dissolved when its owner leaves as the last player. The lists hide it at once, even while the
// service still returns it.

interface ListedRoom {
  id?: string;
  owner_id?: number | string;
  current_players?: number;
}

/** A room list response, as the query cache stores it. */
interface RoomListAnswer<Room extends ListedRoom> {
  data?: readonly Room[];
}

const dissolving = new Set<string>();

export function markRoomDissolving(roomId: string): void {
  if (roomId) dissolving.add(roomId);
}

export function clearRoomDissolving(roomId: string): void {
  dissolving.delete(roomId);
}

export function filterDissolvingRooms<Rooms extends readonly ListedRoom[]>(rooms: Rooms): Rooms {
  if (dissolving.size === 0) return rooms;
  return rooms.filter(({ id }) => !id || !dissolving.has(id)) as readonly ListedRoom[] as Rooms;
}

export function removeRoomFromListCache<Answer extends RoomListAnswer<ListedRoom> | undefined>(
  answer: Answer,
  roomId: string,
): Answer {
  if (!answer?.data?.some(({ id }) => id === roomId)) return answer;
  return { ...answer, data: answer.data.filter(({ id }) => id !== roomId) };
}

export function shouldOptimisticallyDissolveRoom(
  answers: readonly (RoomListAnswer<ListedRoom> | undefined)[],
  roomId: string,
  userId: string,
): boolean {
  if (!roomId || !userId) return false;
  return answers.some((answer) =>
    answer?.data?.some(
      ({ id, owner_id = '', current_players = 0 }) =>
        id === roomId && String(owner_id) === userId && current_players <= 1,
    ),
  );
}
