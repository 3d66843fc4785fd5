// The overlay's position and size, in screen coordinates.
import type { Rectangle } from 'electron';
import type { OverlayEdge } from '../../../bridge/payloads.ts';
import { clamp, coordinate } from '../windows/geometry.ts';

export const WIDTH = 210;
export const [MIN_HEIGHT, MAX_HEIGHT] = [70, 600];
const USUAL_HEIGHT = 300;
const TOP_MARGIN = 18;
const SNAP = 24;

const rightOf = ({ x, width }: Rectangle) => x + width;
const isNearRight = (bounds: Rectangle, area: Rectangle) => Math.abs(rightOf(bounds) - rightOf(area)) <= SNAP;

/** The saved bounds, brought into the work area; those of an older layout go back to the right edge. */
export function computeVoiceOverlayBounds(
  area: Rectangle,
  saved: { [Side in keyof Rectangle]?: unknown },
  isOlder: boolean,
): Rectangle {
  const height = clamp(coordinate(saved.height) ?? USUAL_HEIGHT, MIN_HEIGHT, MAX_HEIGHT);
  const right = rightOf(area) - WIDTH;
  const middle = area.y + Math.max(TOP_MARGIN, Math.round((area.height - height) / 2));
  return {
    x: isOlder ? right : clamp(coordinate(saved.x) ?? right, area.x, right),
    y: clamp(coordinate(saved.y) ?? middle, area.y, area.y + area.height - height),
    width: WIDTH,
    height,
  };
}

/** Snaps the overlay to the right edge when it is dropped near it. */
export const snapToRight = (bounds: Rectangle, area: Rectangle): Rectangle =>
  isNearRight(bounds, area) ? { ...bounds, x: rightOf(area) - bounds.width } : bounds;

/** Resizes by one edge; the other edge stays fixed, and the dragged one stops at the work area's. */
export function withHeight(bounds: Rectangle, edge: OverlayEdge, wanted: number, area: Rectangle): Rectangle {
  const bottom = bounds.y + bounds.height;
  const room = edge === 'top' ? bottom - area.y : area.y + area.height - bounds.y;
  const height = clamp(Math.min(Math.round(wanted), room), MIN_HEIGHT, MAX_HEIGHT);
  return { ...bounds, height, y: edge === 'top' ? bottom - height : bounds.y };
}

/** Restores the width, which another display's scale factor may have changed. */
export function withOwnWidth(bounds: Rectangle, area: Rectangle): Rectangle {
  const right = rightOf(area) - WIDTH;
  return { ...bounds, width: WIDTH, x: isNearRight(bounds, area) ? right : clamp(bounds.x, area.x, right) };
}
