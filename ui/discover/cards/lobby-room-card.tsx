/*
 * Adapts `RoomCardFace` to the lobby: a room without a game gets a general join label, and the tag
 * 排位赛 has a trophy.
 */
import { memo } from 'react';
import { RoomCardFace } from '../../service/room/room-card-face.tsx';
import type { TeamRoom } from '../../service/room/team-room.ts';

export const LobbyRoomCard = memo(({ room, onJoin }: { room: TeamRoom; onJoin: (room: TeamRoom) => unknown }) => (
  <RoomCardFace
    room={room}
    joinText="加入"
    joinLabel={room.game ? `进入 ${room.game}` : '进入房间'}
    hasTrophy={(tag) => tag === '排位赛'}
    onJoin={onJoin}
  />
));
