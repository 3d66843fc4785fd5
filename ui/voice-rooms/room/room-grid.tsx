import { EmptyState } from '../../kit/display/empty-state.tsx';
import { MicIcon } from '../../kit/display/icons.ts';
import { ParticipantCell, type ParticipantCellProps } from '../tiles/participant-cell.tsx';
import type { TileParticipant } from '../tiles/participant-status.ts';

interface RoomGridProps extends Pick<ParticipantCellProps, 'shares' | 'onMenu'> {
  participants: readonly TileParticipant[];
  ownerId: string;
}

export function RoomGrid({ participants, ownerId, ...cell }: RoomGridProps) {
  if (participants.length === 0) return <EmptyState icon={<MicIcon />} title="等待加入语音..." className="h-full" />;
  const compact = participants.length > 2;
  return (
    <div className="flex size-full overflow-auto">
      <div className={`m-auto flex ${compact ? 'flex-wrap justify-center gap-3 p-4' : 'flex-col gap-4 p-6'}`}>
        {participants.map((one) => (
          <ParticipantCell key={one.id} {...cell} participant={one} compact={compact} isOwner={one.id === ownerId} />
        ))}
      </div>
    </div>
  );
}
