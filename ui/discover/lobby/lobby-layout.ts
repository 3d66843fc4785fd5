/** The widths of the team lobby, in pixels. */
import { clamp } from '../../kit/clamp.ts';

export const RAIL_GAP = 16;
const WIDEST_CARD = 370;
const NARROWEST_CARD = 300;
const PADDING = 34;

interface LobbyLayout {
  /** The width of the rail block and the rooms block. */
  width: number;
  railColumns: number;
  cardWidth: number;
  roomColumns: number;
}

/** The Windows scroll bar's width, which is ignored when counting columns. */
export function getWindowsScrollbarWidth(): number {
  if (!navigator.userAgent.includes('Windows')) return 0;
  const frame = outerWidth - innerWidth;
  return frame > 0 ? frame : 14;
}

/** `clientWidth` is that of the scrolling column, 0 until it is measured. */
export function lobbyLayout(clientWidth: number, scrollbar: number): LobbyLayout {
  const content = Math.max(0, clientWidth - PADDING);
  const railColumns = clientWidth ? Math.max(1, Math.floor((content + scrollbar + RAIL_GAP) / 336)) : 3;
  const gaps = RAIL_GAP * (railColumns - 1);
  const width = Math.min(content || Number.POSITIVE_INFINITY, WIDEST_CARD * railColumns + gaps);
  return {
    width,
    railColumns,
    cardWidth: clamp((width - gaps) / railColumns, NARROWEST_CARD, WIDEST_CARD),
    roomColumns: clientWidth ? Math.max(1, Math.floor((width + scrollbar + 12) / 232)) : 4,
  };
}

/** Reorders cards for a grid that fills column by column, so that each page of two rows reads row by row. */
export function arrangeRailPages<Card>(cards: readonly Card[], columns: number): Card[] {
  const arranged: Card[] = [];
  for (let start = 0; start < cards.length; start += 2 * columns) {
    const top = cards.slice(start, start + 2 * columns);
    const bottom = top.splice(Math.ceil(top.length / 2));
    arranged.push(...top.flatMap((card, column) => [card, ...bottom.slice(column, column + 1)]));
  }
  return arranged;
}
