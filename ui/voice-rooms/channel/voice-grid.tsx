/*
 * Renders participants as a centred grid of equally wide tiles. The layout functions turn the
 * area's size and the number of participants into rows, a tile width and one grid position per
 * tile; positions are then matched to participants by index, so list order is display order. If
 * the tiles don't fit, the outer element scrolls.
 */
import { useMemo } from 'react';
import { ParticipantCell, type ParticipantCellProps } from '../tiles/participant-cell.tsx';
import type { TileParticipant } from '../tiles/participant-status.ts';
import { computeVoiceGridLayout, placeVoiceGridCells } from './voice-grid-layout.ts';

interface VoiceGridProps extends Pick<ParticipantCellProps, 'shares' | 'onMenu'> {
  participants: readonly TileParticipant[];
  ownerId: string;
  meritLabels: ReadonlyMap<string, string | undefined>;
  /** The size of the area that the grid fills. */
  size: { width: number; height: number };
  /** Pixels at the lower edge that the tiles leave free. */
  freeBelow: number;
}

export function VoiceGrid({ participants, ownerId, meritLabels, size, freeBelow, shares, onMenu }: VoiceGridProps) {
  const count = participants.length;
  // Depends on the count, not on the participants, so a change in someone's speaking state doesn't
  // recompute the layout.
  const { layout, places } = useMemo(() => {
    // Before measurement the height can be negative, such as 0 - 48; the layout treats that like
    // 0, as unknown.
    const layout = computeVoiceGridLayout(size.width, size.height - freeBelow, count);
    const places = placeVoiceGridCells(layout).map(({ row, column }) => ({
      gridArea: `${row} / ${column} / auto / span 2`,
    }));
    return { layout, places };
  }, [size, freeBelow, count]);
  // A tile spans two half-columns and the gap between them: at width 360 and gap 10 that is 175 +
  // 10 + 175 = 360.
  const { columns, tileWidth, gap, padding } = layout;

  return (
    <div style={{ paddingBottom: freeBelow }} className="flex size-full overflow-auto">
      <ul
        aria-label="语音成员"
        data-participant-count={count}
        data-row-layout={layout.rowSizes.join('+')}
        data-viewport-mode={layout.viewportMode}
        style={{ gap, padding, gridTemplateColumns: `repeat(${2 * columns}, ${(tileWidth - gap) / 2}px)` }}
        className="m-auto grid"
      >
        {participants.map((participant, index) => (
          <li key={participant.id} style={places[index]}>
            <ParticipantCell
              fluid
              compact={layout.compact}
              participant={participant}
              isOwner={participant.id === ownerId}
              meritLevelName={meritLabels.get(participant.id)}
              shares={shares}
              onMenu={onMenu}
            />
          </li>
        ))}
      </ul>
    </div>
  );
}
