import { isOrderRoom, roomSeats } from './team-room.ts';

/** A companion order's room admits only users registered with the service. Does nothing for other rooms. */
export async function joinOrderVoiceRoom(roomId: string): Promise<void> {
  if (isOrderRoom(roomId)) await roomSeats.takeOver(roomId, { alwaysJoin: true });
}
