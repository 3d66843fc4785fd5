/** An element's rectangle, or a point such as a click position. */
export interface Anchor {
  x: number;
  y: number;
  width?: number;
  height?: number;
}

interface Size {
  width: number;
  height: number;
}

export type Side = 'top' | 'bottom' | 'left' | 'right';

export interface Placement {
  side?: Side;
  /** Which edges of the anchor and the panel are aligned. */
  align?: 'start' | 'center' | 'end';
  gap?: number;
  /** Below its anchor, the panel slides up instead of flipping, until this height (or its own, if greater) fits. */
  slide?: number;
}

const EDGE = 8;
/** Keeps panels below the title bar. */
const TOP = 48;

/**
 * Positions a menu, card or tooltip: on the requested side of the anchor, or flipped if the other side has more room,
 * and always inside the window, 8 px from its edges and 48 px below its top.
 */
export function place(
  anchor: Anchor,
  panel: Size,
  view: Size,
  { side = 'bottom', align = 'start', gap = 0, slide }: Placement = {},
): { x: number; y: number } {
  const across = {
    from: anchor.x,
    to: anchor.x + (anchor.width ?? 0),
    size: panel.width,
    min: EDGE,
    max: view.width - EDGE,
  };
  const down = {
    from: anchor.y,
    to: anchor.y + (anchor.height ?? 0),
    size: panel.height,
    min: TOP,
    max: view.height - EDGE,
  };
  if (slide !== undefined) {
    const top = Math.min(down.to + gap, down.max - slide);
    return { x: along(across, align), y: inside(down, top) };
  }
  const before = side === 'top' || side === 'left';
  return side === 'top' || side === 'bottom'
    ? { x: along(across, align), y: beside(down, before, gap) }
    : { x: beside(across, before, gap), y: along(down, align) };
}

interface Span {
  from: number;
  to: number;
  size: number;
  min: number;
  max: number;
}

function beside(span: Span, before: boolean, gap: number): number {
  const roomBefore = span.from - gap - span.min;
  const roomAfter = span.max - span.to - gap;
  const [here, there] = before ? [roomBefore, roomAfter] : [roomAfter, roomBefore];
  const flipped = here < span.size && there > here;
  return inside(span, before !== flipped ? span.from - gap - span.size : span.to + gap);
}

function along(span: Span, align: 'start' | 'center' | 'end'): number {
  const start = span.from;
  const end = span.to - span.size;
  if (align === 'center') return inside(span, (start + end) / 2);
  if (align === 'end') return inside(span, end < span.min ? start : end);
  return inside(span, start + span.size > span.max ? end : start);
}

function inside({ size, min, max }: Span, at: number): number {
  return Math.min(Math.max(at, min), max - size);
}
