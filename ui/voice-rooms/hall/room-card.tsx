/*
 * Shows one team room as a card: it turns the room's joined state and game into button texts and
 * leaves layout and joining to the shared card face.
 */
import { memo } from 'react';
import { RoomCardFace } from '../../service/room/room-card-face.tsx';
import type { TeamRoom } from '../../service/room/team-room.ts';

export const RoomCard = memo(({ room, onJoin }: { room: TeamRoom; onJoin: (room: TeamRoom) => unknown }) => (
  <RoomCardFace
    room={room}
    joinText={room.joined ? '回房间' : '加入'}
    joinLabel={room.joined ? '回到房间' : room.game ? `加入 ${room.game}` : '加入房间'}
    hasTrophy={(tag) => tag.includes('排位')}
    onJoin={onJoin}
  />
));
