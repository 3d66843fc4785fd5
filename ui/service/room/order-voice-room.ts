import { type RequestOptions, requireOk } from '../client.ts';
import { postApiRoomsByIdJoin } from '../operations/rooms.ts';

/** The room of a companion order lets in whom the service has registered there. Other rooms need nothing. */
export async function joinOrderVoiceRoom(roomId: string, options?: Pick<RequestOptions, 'signal'>): Promise<void> {
  if (roomId.startsWith('room_order_')) {
    requireOk((await postApiRoomsByIdJoin({ path: { id: roomId }, body: {}, ...options })).data);
  }
}
