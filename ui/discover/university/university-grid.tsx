/*
 * Draws only those rows of university cards that are near the visible part of an outer scroller.
 * The measured width gives the number of columns, the virtualizer counts rows, and its rows are
 * turned back into a slice of the list. The cards flow in a normal CSS grid, and padding stands in
 * for the rows skipped above it.
 */
import { useVirtualizer } from '@tanstack/react-virtual';
import { useRef } from 'react';
import { useElementSize } from '../../kit/hooks/use-element-size.ts';
import { COMMUNITY_GRID, communityColumns } from '../cards/featured-community-card.tsx';
import type { University } from './university.ts';
import { UNIVERSITY_CARD_HEIGHT, UniversityCard } from './university-card.tsx';

const GAP = 16;

interface UniversityGridProps {
  universities: readonly University[];
  /** The column that scrolls; it is the grid's offset parent. */
  scroller: HTMLElement | null;
  joiningId?: string;
  onClick: (university: University) => void;
}

/** Virtualised, since a search may match thousands of universities. */
export function UniversityGrid({ universities, scroller, joiningId, onClick }: UniversityGridProps) {
  const [measure, { width }] = useElementSize();
  const room = useRef<HTMLDivElement>(null);
  const columns = communityColumns(width);
  const rows = useVirtualizer({
    count: Math.ceil(universities.length / columns),
    getScrollElement: () => scroller,
    // Rows are never measured, and the padding below uses the same height, so a card of another
    // height would shift the grid while scrolling.
    estimateSize: () => UNIVERSITY_CARD_HEIGHT,
    initialOffset: () => scroller?.scrollTop ?? 0,
    gap: GAP,
    overscan: 1,
    scrollMargin: room.current?.offsetTop ?? 0,
  });
  const drawn = rows.getVirtualItems();
  // With 3 columns and rows 4 to 6 drawn, the slice takes cards 12 to 20, below a padding of four
  // rows and their gaps. With no rows drawn, the slice is empty.
  const first = drawn[0]?.index ?? 0;

  return (
    <div ref={room} style={{ height: rows.getTotalSize(), paddingTop: first * (UNIVERSITY_CARD_HEIGHT + GAP) }}>
      <div ref={measure} className={COMMUNITY_GRID}>
        {universities.slice(first * columns, (first + drawn.length) * columns).map((university) => (
          <UniversityCard
            key={university.id}
            university={university}
            joining={university.id === joiningId}
            onClick={onClick}
          />
        ))}
      </div>
    </div>
  );
}
