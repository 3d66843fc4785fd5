/*
 * Lays out the tiles of a room's participants. One or two people get large tiles in a column; from
 * three on, compact tiles wrap into rows.
 */
import { ParticipantCell, type ParticipantCellProps } from '../tiles/participant-cell.tsx';
import type { TileParticipant } from '../tiles/participant-status.ts';

interface RoomGridProps extends Pick<ParticipantCellProps, 'shares' | 'onMenu'> {
  participants: readonly TileParticipant[];
  ownerId: string;
}

/** Large tiles are 495 px wide inside their margin; two of them shrink where the window would cut the lower one. */
const LARGE = { one: 'w-[543px]', two: 'w-[min(543px,(100cqh-65px)*33/40+48px)]' };

export function RoomGrid({ participants, ownerId, ...cell }: RoomGridProps) {
  const compact = participants.length > 2;
  // Two large tiles reach full width at a container height of 665 px, as (665 - 65) * 33 / 40 + 48
  // = 543, and narrow below that.
  const layout = compact
    ? 'flex-wrap justify-center gap-3 p-4'
    : `flex-col gap-4 p-6 ${LARGE[participants.length === 1 ? 'one' : 'two']}`;
  // The size container is what cqh in the column's width refers to. The auto margins inside it
  // centre the tiles, yet leave the top reachable by scrolling when they overflow.
  return (
    <div className="flex size-full overflow-auto [container-type:size]">
      <div className={`m-auto flex ${layout}`}>
        {participants.map((one) => (
          <ParticipantCell
            key={one.id}
            {...cell}
            participant={one}
            compact={compact}
            fluid={!compact}
            isOwner={one.id === ownerId}
          />
        ))}
      </div>
    </div>
  );
}
