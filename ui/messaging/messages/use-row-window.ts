// Draws only the rows near the viewport of a list that grows at its end. The rows stand in normal flow between
// spacers, so nothing is measured while React commits: the browser keeps the reader's place (scroll anchoring), and one
// write of `scrollTop` after layout keeps the end in sight.
import { useLayoutEffect, useReducer, useRef, useState } from 'react';
import { useStable } from '../../kit/hooks/use-stable.ts';

/** How far beyond the viewport rows are drawn, in pixels. */
const OVERSCAN = 200;
/** The scroll position is followed in steps of this size. */
const STEP = 100;
const END_THRESHOLD = 24;
/** How far the list glides to a revealed row, in viewports. */
const GLIDE = 3;

export interface RowWindowOptions {
  count: number;
  keyAt: (index: number) => string;
  /** The height of a row that was never drawn. */
  estimate: (index: number) => number;
  /** Whenever this changes, the list goes to its end. */
  followKey: unknown;
}

export interface DrawnRow {
  index: number;
  key: string;
  /** The height of the rows left out before this one. */
  gap: number;
}

/** Where the reader has scrolled to; it holds until `followKey` changes. */
interface Place {
  top: number;
  followKey: unknown;
  /** The key of a row that is to come into the middle. */
  reveal?: string;
  /** The position from which the list glides to that row; without one it jumps. */
  from?: number;
}

export function useRowWindow({ count, keyAt, estimate, followKey }: RowWindowOptions) {
  const view = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLOListElement>(null);
  const [heights] = useState(() => new Map<string, number>());
  const [viewport, setViewport] = useState(innerHeight);
  const [place, setPlace] = useState<Place>();
  const away = place && place.followKey === followKey ? place : undefined;
  /** The row that was pressed last stays drawn wherever it is, with what it has opened: a picture, a menu, an order. */
  const held = useRef<string>(undefined);

  const sizes = Array.from({ length: count }, (_, index) => heights.get(keyAt(index)) ?? estimate(index));
  const offsetOf = (index: number) => sizes.slice(0, index).reduce((sum, size) => sum + size, 0);
  const top = away?.top ?? offsetOf(count) - viewport;
  // All rows on the way of a glide are drawn before it starts: one that grew meanwhile would move its goal.
  const [upper, lower] = [Math.min(top, away?.from ?? top), Math.max(top, away?.from ?? top)];
  const drawn: DrawnRow[] = [];
  let [offset, gap] = [0, 0];
  for (const [index, size] of sizes.entries()) {
    const isNear = offset + size > upper - OVERSCAN && offset < lower + viewport + OVERSCAN + STEP;
    if (isNear || (held.current !== undefined && keyAt(index) === held.current)) {
      drawn.push({ index, key: keyAt(index), gap });
      gap = 0;
    } else gap += size;
    offset += size;
  }

  /** The position that was last written or seen, by which the reader's own scrolling is told from ours. */
  const lastTop = useRef(0);
  const keepEnd = useStable(() => {
    const element = view.current;
    if (!element || away) return;
    // A view that scrolls smoothly still jumps over rows that aren't drawn.
    const isFar = element.scrollHeight - element.scrollTop - element.clientHeight > OVERSCAN;
    element.scrollTo({ top: element.scrollHeight, behavior: isFar ? 'instant' : 'auto' });
    lastTop.current = element.scrollTop;
  });

  // Rows that turn out lower than they were reckoned leave room for more.
  const [, redraw] = useReducer((draws: number) => draws + 1, 0);
  const noteHeight = useStable((key: string, height: number) => {
    heights.set(key, height);
    const index = drawn.find((row) => row.key === key)?.index ?? -1;
    if (height < (sizes[index] ?? 0) - 1) redraw();
  });

  const [observer] = useState(
    () =>
      new ResizeObserver((entries) => {
        for (const { target, borderBoxSize } of entries) {
          const height = borderBoxSize[0]?.blockSize ?? 0;
          const { key } = (target as HTMLElement).dataset;
          // A hidden list has no sizes worth keeping.
          if (height === 0) continue;
          if (key) noteHeight(key, height);
          else if (target === view.current) setViewport(height);
        }
        keepEnd();
      }),
  );
  const [measure] = useState(() => (element: HTMLElement | null) => {
    if (!element) return;
    observer.observe(element);
    return () => observer.unobserve(element);
  });
  useLayoutEffect(() => measure(view.current), [measure]);
  // Observing anew reports once more after the next layout, also if the content's size stays as it was.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change of the key goes to the end.
  useLayoutEffect(() => measure(content.current), [measure, followKey]);

  useLayoutEffect(() => {
    if (!away?.reveal) return;
    const row = content.current?.querySelector(`[data-key="${CSS.escape(away.reveal)}"]`);
    row?.scrollIntoView({ block: 'center', behavior: away.from === undefined ? 'instant' : 'smooth' });
  }, [away]);

  return {
    view,
    content,
    drawn,
    /** The height of the rows left out after the last drawn one. */
    endGap: gap,
    /** The `ref` of each row, which also carries its key as `data-key`. */
    measure,
    hold(key: string) {
      held.current = key;
    },
    onScroll() {
      const element = view.current;
      if (!element) return;
      const { scrollTop, scrollHeight, clientHeight } = element;
      const follows = !away && scrollTop >= lastTop.current;
      const leavesEnd = away?.reveal !== undefined && scrollTop < lastTop.current;
      lastTop.current = scrollTop;
      if (follows) return;
      const stepped = Math.floor(scrollTop / STEP) * STEP;
      if (scrollHeight - scrollTop - clientHeight < END_THRESHOLD && !leavesEnd) setPlace(undefined);
      else if (stepped !== away?.top || away.reveal) setPlace({ top: stepped, followKey });
    },
    /** Brings a row into the middle. */
    reveal(index: number) {
      const goal = offsetOf(index) + ((sizes[index] ?? 0) - viewport) / 2;
      const glides = Math.abs(goal - top) < GLIDE * viewport;
      setPlace({ top: goal, followKey, reveal: keyAt(index), from: glides ? top : undefined });
    },
  };
}
