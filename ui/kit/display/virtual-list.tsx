import { useVirtualizer } from '@tanstack/react-virtual';
import { type Key, type ReactNode, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { classes } from '../classes.ts';

interface VirtualListProps<Item> {
  items: readonly Item[];
  itemKey: (item: Item) => Key;
  /** An estimated height (rows are then measured), or a function for each row's exact height, which is faster. */
  rowHeight: number | ((item: Item) => number);
  children: (item: Item, index: number) => ReactNode;
  /** Called when the last rows become visible, to load more; once per list length. */
  onEnd?: () => void;
  /** Keeps the visible rows in place when rows above are added or removed. Not for lists that reorder. */
  steady?: boolean;
  /** Called on scroll with the remaining distance in pixels; never for a list that fits. */
  onScroll?: (distanceLeft: number) => void;
  /** Lets the list scroll with the page or dialog around it, instead of in a box of its own. */
  inline?: boolean;
  /** The list scrolls to the top whenever this changes. */
  topKey?: unknown;
  /** The number of rows rendered beyond each edge; use fewer for tall rows. */
  overscan?: number;
  /** Rendered below the last row. */
  footer?: ReactNode;
  label?: string;
  className?: string;
}

const scrollerAround = (list: HTMLElement | null) =>
  list?.parentElement?.closest<HTMLElement>('.overflow-y-auto') ?? null;

/** Unlike a bounding box, this isn't distorted while a dialog opens. */
const topOf = (element: Element | null): number =>
  element instanceof HTMLElement ? element.offsetTop + topOf(element.offsetParent) : 0;

/** The height of what is above an inline list in its scroller. */
function useSpaceAbove(list: RefObject<HTMLElement | null>, inline: boolean): number {
  const [space, setSpace] = useState(0);
  useLayoutEffect(() => {
    const scroller = inline && scrollerAround(list.current);
    if (!scroller) return;
    const observer = new ResizeObserver(() => setSpace(topOf(list.current) - topOf(scroller)));
    for (const content of scroller.children) observer.observe(content);
    return () => observer.disconnect();
  }, [list, inline]);
  return space;
}

/**
 * A virtualised list: only the visible rows are rendered. Unless it is `inline`, `className` must give it a height. `<VirtualList
 * items={members} itemKey={(m) => m.id} rowHeight={44}>{(m) => <MemberRow member={m} />}</VirtualList>`
 */
export function VirtualList<Item>({
  items,
  itemKey,
  rowHeight,
  children,
  onEnd,
  steady,
  onScroll,
  inline = false,
  topKey,
  overscan = 6,
  footer,
  label,
  className = inline ? '' : 'h-full',
}: VirtualListProps<Item>) {
  const view = useRef<HTMLDivElement>(null);
  const spaceAbove = useSpaceAbove(view, inline);
  const rows = useVirtualizer({
    count: items.length,
    getScrollElement: () => (inline ? scrollerAround(view.current) : view.current),
    scrollMargin: spaceAbove,
    estimateSize: (index) => (typeof rowHeight === 'number' ? rowHeight : rowHeight(items[index] as Item)),
    getItemKey: (index) => itemKey(items[index] as Item),
    overscan,
    // When scrolled to the top, let new rows come into view.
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
          // Scroll events also fire when the list shrinks or resets to the top.
          if (scrollTop > 0) onScroll(scrollHeight - scrollTop - clientHeight);
        })
      }
      className={classes(inline ? '' : 'overflow-y-auto', className)}
    >
      <ul aria-label={label} className="relative w-full" style={{ height: rows.getTotalSize() }}>
        {drawn.map((row) => (
          <li
            key={row.key}
            ref={typeof rowHeight === 'number' ? rows.measureElement : undefined}
            data-index={row.index}
            className="absolute inset-x-0 top-0"
            style={{ transform: `translateY(${row.start - spaceAbove}px)` }}
          >
            {children(items[row.index] as Item, row.index)}
          </li>
        ))}
      </ul>
      {footer}
    </div>
  );
}
