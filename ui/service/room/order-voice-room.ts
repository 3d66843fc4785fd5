import { isOrderRoom, roomSeats } from './team-room.ts';

/** The room of a companion order lets in whom the service has registered there. Other rooms need nothing. */
export async function joinOrderVoiceRoom(roomId: string): Promise<void> {
  if (isOrderRoom(roomId)) await roomSeats.takeOver(roomId, { alwaysJoin: true });
}
