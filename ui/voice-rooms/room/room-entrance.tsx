import { useQuery } from '@tanstack/react-query';
import { Button } from '../../kit/controls/button.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { MicIcon } from '../../kit/display/icons.ts';
import { getErrorMessage } from '../../service/client.ts';
import type { EnterRoom } from '../../service/room/team-room.ts';
import { useRoomJoin } from '../../service/room/use-room-join.tsx';
import { toast } from '../../service/window/toast-store.ts';
import { useVoice } from '../../voice/react/use-voice.ts';
import { roomDetailQuery } from './room-detail.ts';

/** Shown while the user isn't connected to the room, for example after opening an invitation. */
export function RoomEntrance({ roomId, onJoinRoom }: { roomId: string; onJoinRoom: EnterRoom }) {
  const { data: room, isFetched } = useQuery(roomDetailQuery(roomId));
  const connecting = useVoice((voice) => voice.connecting && voice.channelId === roomId);
  const [join, passwordPrompt] = useRoomJoin({
    enter: ({ id, room_name }) => onJoinRoom(id, room_name),
    onRefused: (error) => toast('error', getErrorMessage(error, '加入房间失败')),
  });
  // The record can still be from before the user was removed, so only the service knows who is inside.
  const press = () => join({ ...room, id: roomId, joined: false });
  return (
    <EmptyState icon={<MicIcon />} title="等待加入语音..." className="h-full">
      <Button look="primary" busy={connecting || !isFetched} onClick={press}>
        加入
      </Button>
      {passwordPrompt}
    </EmptyState>
  );
}
