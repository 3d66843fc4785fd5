// Virtualises a list that grows at its end. The rows are in normal flow between spacers, so nothing is measured during
// React's commit: scroll anchoring keeps the reading position, and one write of `scrollTop` after layout keeps the end
// visible.
import { useLayoutEffect, useReducer, useRef, useState } from 'react';
import { useStable } from '../../kit/hooks/use-stable.ts';

/** How far beyond the viewport rows are rendered, in pixels. */
const OVERSCAN = 200;
/** The scroll position is tracked in steps of this size. */
const STEP = 100;
const END_THRESHOLD = 24;
/** The maximum distance of the smooth scroll to a revealed row, in viewports. */
const GLIDE = 3;

interface RowWindowOptions {
  count: number;
  keyAt: (index: number) => string;
  /** The estimated height of a row that was never rendered. */
  estimate: (index: number) => number;
  /** The list scrolls to its end whenever this changes. */
  followKey: unknown;
}

interface DrawnRow {
  index: number;
  key: string;
  /** The height of the rows left out before this one. */
  gap: number;
}

/** The user's scroll position; valid until `followKey` changes. */
interface Place {
  top: number;
  followKey: unknown;
  /** The key of a row to scroll to the centre. */
  reveal?: string;
  /** The start of the smooth scroll to that row; without it the list jumps. */
  from?: number;
}

export function useRowWindow({ count, keyAt, estimate, followKey }: RowWindowOptions) {
  const view = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLOListElement>(null);
  const [heights] = useState(() => new Map<string, number>());
  const [viewport, setViewport] = useState(innerHeight);
  const [place, setPlace] = useState<Place>();
  const away = place && place.followKey === followKey ? place : undefined;
  /** The last pressed row stays mounted off screen, so that a preview, menu or dialog that it opened stays open. */
  const held = useRef<string>(undefined);

  const sizes = Array.from({ length: count }, (_, index) => heights.get(keyAt(index)) ?? estimate(index));
  const offsetOf = (index: number) => sizes.slice(0, index).reduce((sum, size) => sum + size, 0);
  const top = away?.top ?? offsetOf(count) - viewport;
  // Render all rows along a smooth scroll before it starts: a row that grew meanwhile would move the target.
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

  /** The last written or observed position, to distinguish the user's scrolling from programmatic scrolling. */
  const lastTop = useRef(0);
  const keepEnd = useStable(() => {
    const element = view.current;
    if (!element || away) return;
    // Even with smooth scrolling, jump over rows that aren't rendered.
    const isFar = element.scrollHeight - element.scrollTop - element.clientHeight > OVERSCAN;
    element.scrollTo({ top: element.scrollHeight, behavior: isFar ? 'instant' : 'auto' });
    lastTop.current = element.scrollTop;
  });

  // Re-render when rows are shorter than estimated, since more of them fit.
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
          // A hidden list measures 0; keep the previous sizes.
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
  // Observing again triggers a callback after the next layout, even if the content's size is unchanged.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change of the key scrolls to the end.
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
    /** The height of the rows left out after the last rendered one. */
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
    /** Scrolls a row to the centre. */
    reveal(index: number) {
      const goal = offsetOf(index) + ((sizes[index] ?? 0) - viewport) / 2;
      const glides = Math.abs(goal - top) < GLIDE * viewport;
      setPlace({ top: goal, followKey, reveal: keyAt(index), from: glides ? top : undefined });
    },
  };
}
