import { useVirtualizer } from '@tanstack/react-virtual';
import { type Key, type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
import { classes } from '../classes.ts';

export interface VirtualListProps<Item> {
  items: readonly Item[];
  itemKey: (item: Item) => Key;
  /** The usual height of a row, each of which is measured once it is drawn; or the exact one of each, which is faster. */
  rowHeight: number | ((item: Item) => number);
  children: (item: Item, index: number) => ReactNode;
  /** The last rows are in sight: time to load more. Called once for each length of the list. */
  onEnd?: () => void;
  /** What comes and goes above doesn't move the rows in sight. Not for rows that change places. */
  steady?: boolean;
  /** Called while the user scrolls, with the pixels that are left below. Never for a list that fits. */
  onScroll?: (distanceLeft: number) => void;
  /** Whenever this changes, the list goes back to its top. */
  topKey?: unknown;
  /** How many rows are drawn beyond each edge; fewer for tall ones. */
  overscan?: number;
  /** Stands below the last row. */
  footer?: ReactNode;
  label?: string;
  className?: string;
}

/**
 * A list that can grow, of which only the rows in sight are drawn. Its class gives it a height.
 * `<VirtualList items={members} itemKey={(m) => m.id} rowHeight={44}>{(m) => <MemberRow member={m} />}</VirtualList>`
 */
export function VirtualList<Item>({
  items,
  itemKey,
  rowHeight,
  children,
  onEnd,
  steady,
  onScroll,
  topKey,
  overscan = 6,
  footer,
  label,
  className = 'h-full',
}: VirtualListProps<Item>) {
  const view = useRef<HTMLDivElement>(null);
  const rows = useVirtualizer({
    count: items.length,
    getScrollElement: () => view.current,
    estimateSize: (index) => (typeof rowHeight === 'number' ? rowHeight : rowHeight(items[index] as Item)),
    getItemKey: (index) => itemKey(items[index] as Item),
    overscan,
    // At the very top, what is new comes into sight.
    anchorTo: steady && view.current?.scrollTop ? 'end' : 'start',
  });
  const drawn = rows.getVirtualItems();
  const atEnd = items.length > 0 && (drawn.at(-1)?.index ?? 0) >= items.length - 1;
  const reached = useRef(onEnd);
  useEffect(() => {
    reached.current = onEnd;
  });
  useEffect(() => {
    if (atEnd && items.length > 0) reached.current?.();
  }, [atEnd, items.length]);
  useLayoutEffect(() => {
    if (topKey !== undefined && rows.scrollOffset) rows.scrollToOffset(0);
  }, [topKey, rows]);

  return (
    <div
      ref={view}
      onScroll={
        onScroll &&
        (({ currentTarget: { scrollTop, scrollHeight, clientHeight } }) => {
          // A list that shrinks or goes back to its top also reports a scroll.
          if (scrollTop > 0) onScroll(scrollHeight - scrollTop - clientHeight);
        })
      }
      className={classes('overflow-y-auto', className)}
    >
      <ul aria-label={label} className="relative w-full" style={{ height: rows.getTotalSize() }}>
        {drawn.map((row) => (
          <li
            key={row.key}
            ref={typeof rowHeight === 'number' ? rows.measureElement : undefined}
            data-index={row.index}
            className="absolute inset-x-0 top-0"
            style={{ transform: `translateY(${row.start}px)` }}
          >
            {children(items[row.index] as Item, row.index)}
          </li>
        ))}
      </ul>
      {footer}
    </div>
  );
}
