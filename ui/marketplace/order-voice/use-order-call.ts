import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef } from 'react';
import { isText } from '../../kit/record.ts';
import { companionError, companionPost, companionQuery } from '../../service/companion/companion.ts';
import { useVoice, useVoiceSource } from '../../voice/react/use-voice.ts';
import { isVoiceSwitchCancelled, type VoiceState } from '../../voice/voice.ts';
import { ORDER_POLL_MS } from '../orders/order-queries.ts';
import { useAction } from '../parts/action.tsx';
import { isRoomGone, type OrderRoom } from './order-room.ts';

async function openOrderRoom(orderId: number): Promise<OrderRoom> {
  const room = await companionPost<OrderRoom | null>(`/api/orders/${orderId}/voice-room`);
  if (!isText(room?.room_id)) throw new Error('房间尚未就绪');
  return { ...room, order_id: room.order_id ?? orderId };
}

const isIn = (voice: VoiceState, room?: OrderRoom) => voice.connected && voice.channelId === room?.room_id;

/**
 * The room that this visit of the page has joined by itself. Kept through a reload: from then on the voice connection
 * decides whether the user returns, and returns them muted.
 */
const JOINED_ROOM = 'zovo:order-voice-joined';

/** The call in an order's room: joined once when the service names the room, and left when the room is gone. */
export function useOrderCall(orderId: number) {
  const voice = useVoiceSource();
  const action = useAction();
  const room = useQuery({
    queryKey: ['order-voice-room', orderId],
    queryFn: () => openOrderRoom(orderId),
    // Fetched exactly once per visit: a cached response could join a room that has closed.
    gcTime: 0,
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
    retry: false,
    meta: { silent: true },
  });
  const roomId = room.data?.room_id;
  const inRoom = useVoice((state) => isIn(state, room.data));
  const connecting = useVoice((state) => state.connecting);
  // The result isn't displayed: this poll only detects that the room is gone.
  const members = useQuery({
    ...companionQuery(['order-voice-members', roomId], `/api/rooms/${encodeURIComponent(roomId ?? '')}`),
    enabled: inRoom,
    refetchInterval: ORDER_POLL_MS,
    gcTime: 0,
  });

  const showFailure = (error: unknown) => action.setError(companionError(error));

  const join = () =>
    action.run(async () => {
      if (!room.data || isIn(voice.get(), room.data)) return;
      const { order_id, room_id, room_name = '' } = room.data;
      try {
        await voice.get().joinVoice(`order_${order_id}`, room_id, room_name);
      } catch (error) {
        if (!isVoiceSwitchCancelled(error)) throw error;
      }
    });

  const joinByItself = useEffectEvent(join);
  useEffect(() => () => sessionStorage.removeItem(JOINED_ROOM), []);
  useEffect(() => {
    if (!roomId || roomId === sessionStorage.getItem(JOINED_ROOM)) return;
    sessionStorage.setItem(JOINED_ROOM, roomId);
    joinByItself();
  }, [roomId]);

  const onMembersFailed = useEffectEvent((error: unknown) => {
    const inside = isIn(voice.get(), room.data);
    if (inside || isRoomGone(error)) showFailure(error);
    if (inside && isRoomGone(error)) voice.get().leaveVoice().catch(showFailure);
  });
  useEffect(() => {
    if (members.error) onMembersFailed(members.error);
  }, [members.error]);

  // A closing room may disconnect its members before the next poll: refetch to learn why the call ended.
  const wasInRoom = useRef(false);
  const onDropped = useEffectEvent(() => action.busy || action.error || void members.refetch());
  useEffect(() => {
    if (wasInRoom.current && !inRoom) onDropped();
    wasInRoom.current = inRoom;
  }, [inRoom]);

  return {
    room,
    inRoom,
    action,
    connecting: action.busy || connecting,
    error: action.error || (room.isError ? companionError(room.error) : ''),
    join,
    leave: () => voice.get().leaveVoice(),
    toggleMic: () => voice.get().toggleMic().catch(showFailure),
    toggleSpeaker: () => voice.get().toggleSpeaker().catch(showFailure),
    retry() {
      action.setError('');
      if (room.isError) return room.refetch();
      if (roomId) return members.refetch();
    },
  };
}

export type OrderCall = ReturnType<typeof useOrderCall>;
