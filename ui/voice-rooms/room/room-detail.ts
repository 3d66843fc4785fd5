// One room's record in the query cache, and the owner's mutations of it.
import { queryOptions } from '@tanstack/react-query';
import { asNumber, asText, isText, listOf, recordsOf, textOf } from '../../kit/record.ts';
import { answerOf } from '../../service/client.ts';
import {
  getApiRoomsById,
  getApiRoomsQueryKey,
  patchApiRoomsById,
  postApiRoomsByIdKick,
} from '../../service/operations/rooms.ts';
import { queryClient } from '../../service/query-client.ts';
import { refreshRooms, type TeamRoom } from '../../service/room/team-room.ts';
import { toast } from '../../service/window/toast-store.ts';
import { withToast } from '../../service/window/with-toast.ts';

/**
 * The key built here is also the one that refreshing and patching use, so they reach the same
 * cache entry as the screens.
 */
export const roomDetailQuery = (roomId: string) =>
  queryOptions({
    queryKey: ['room-detail', roomId],
    // The result ends in null because TanStack Query treats undefined from a query function as an
    // error.
    async queryFn({ signal, queryKey }): Promise<Partial<TeamRoom> | null> {
      const room = await answerOf(getApiRoomsById({ path: { id: roomId }, signal }));
      // An empty answer must not reset the form in which the owner is editing the room.
      return room ?? queryClient.getQueryData<Partial<TeamRoom>>(queryKey) ?? null;
    },
    enabled: roomId !== '',
  });

export type RoomDetail = ReturnType<typeof readRoomDetail>;

/** Fills in defaults for the record's missing fields. */
export function readRoomDetail(record: Partial<TeamRoom> | null | undefined) {
  // A record that is null or not loaded yet is read as an empty one, so callers get a complete
  // object from the first render.
  const room = record ?? {};
  // The name uses || so that an empty one also gets the default, while ?? keeps real zeros and
  // empty strings: { room_name: '', max_players: 0 } gives '开黑房' and 0, but a missing max_players
  // gives 5.
  return {
    roomName: room.room_name || '开黑房',
    description: room.description ?? '',
    tags: listOf(room.tags).filter(isText),
    gameId: asNumber(room.game_id),
    guildId: textOf(room.guild_id).trim(),
    currentPlayers: room.current_players ?? 0,
    maxPlayers: room.max_players ?? 5,
    ownerId: textOf(room.owner_id),
    isPrivate: room.is_private === true,
    password: asText(room.password) ?? '',
    memberNames: new Map(recordsOf(room.members).map((member) => [textOf(member.user_id), textOf(member.nickname)])),
  };
}

/**
 * Refreshes the room list and this room's record side by side, and resolves when both are done.
 * Callers that needn't wait put void before the call.
 */
export async function refreshRoom(roomId: string): Promise<void> {
  await Promise.all([refreshRooms(), queryClient.invalidateQueries({ queryKey: roomDetailQuery(roomId).queryKey })]);
}

/**
 * If nothing is cached the updater returns undefined, which makes setQueryData write nothing; a
 * cached null stays null. So a patch can't create a partial record.
 */
const patchCachedRoom = (roomId: string, fields: Partial<TeamRoom>) =>
  queryClient.setQueryData(roomDetailQuery(roomId).queryKey, (room) => room && { ...room, ...fields });

/** Rejects with the service's error. */
export async function lockRoom(roomId: string, password: string): Promise<void> {
  // A failure leaves here before the refresh and the toast, so the caller can show it in its
  // dialog. The refresh isn't awaited, so the dialog needn't wait for it to close.
  await answerOf(patchApiRoomsById({ path: { id: roomId }, body: { password } }));
  void refreshRoom(roomId);
  toast('success', '房间已上锁');
}

export async function unlockRoom(roomId: string): Promise<void> {
  await withToast({ done: '已解除密码限制', failed: '解除密码限制失败' }, async () => {
    await answerOf(patchApiRoomsById({ path: { id: roomId }, body: { is_private: false } }));
    // The patch shows the room as unlocked at once. The refresh is then awaited, so the returned
    // promise, and with it the button's busy state, lasts until the new data has been requested
    // and settled.
    patchCachedRoom(roomId, { is_private: false });
    await refreshRoom(roomId);
  });
}

export async function kickRoomMember(roomId: string, userId: string): Promise<void> {
  await withToast({ done: '已踢出该成员', failed: '踢出失败' }, async () => {
    // User ids are strings in the participant list, but this request sends a number.
    await answerOf(postApiRoomsByIdKick({ path: { id: roomId }, body: { user_id: Number(userId) } }));
    void refreshRoom(roomId);
  });
}

/** Patches the cache so that screens show the saved fields at once; only inactive queries are refetched. */
export function applySavedRoomEdits(roomId: string, saved: Partial<TeamRoom>): void {
  patchCachedRoom(roomId, saved);
  // The list may be cached under several keys that begin with this one, and each of them is
  // patched. Ids are compared as strings because roomId is one.
  queryClient.setQueriesData<{ data?: TeamRoom[] }>({ queryKey: getApiRoomsQueryKey() }, (answer) => {
    // Returning undefined leaves an entry without a list as it is.
    if (!Array.isArray(answer?.data)) return undefined;
    return { ...answer, data: answer.data.map((room) => (String(room.id) === roomId ? { ...room, ...saved } : room)) };
  });
  // Both entries are marked stale, but those on screen keep the patched values for now instead of
  // being fetched again.
  for (const queryKey of [roomDetailQuery(roomId).queryKey, getApiRoomsQueryKey()]) {
    void queryClient.invalidateQueries({ queryKey, refetchType: 'inactive' });
  }
}
