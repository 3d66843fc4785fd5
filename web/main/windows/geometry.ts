// Window placement: rectangle arithmetic in screen coordinates.
import type { Rectangle } from 'electron';

export interface Size {
  width: number;
  height: number;
}

/** The sizes that a persistent window may take. */
export interface SizeRules {
  width?: number;
  height?: number;
  minWidth?: number;
  minHeight?: number;
  maxWidth?: number;
  maxHeight?: number;
  /**
   * Replaces any saved width, but still yields to the minimum width and to the work area.
   */
  fixedWidth?: number;
}

/**
 * The limits are those that fit the chosen screen, so they can be smaller than the rules ask for.
 * A maximum is present just when the rules have one.
 */
interface FittedBounds {
  bounds: Rectangle;
  minWidth: number;
  minHeight: number;
  maxWidth?: number;
  maxHeight?: number;
}

/**
 * If low exceeds high, high wins: clamp(5, 10, 0) is 0. Callers whose limits can cross must order
 * them first.
 */
export const clamp = (value: number, low: number, high: number) => Math.min(high, Math.max(low, value));
/**
 * Saved settings can hold anything, so zero, negative numbers, NaN and numeric strings all give
 * the fallback.
 */
const positive = (value: unknown, otherwise: number) =>
  Number.isFinite(value) && (value as number) > 0 ? Math.round(value as number) : otherwise;
/**
 * Zero and negative values are valid positions, so a bad value becomes undefined and callers test
 * for it with ?? instead of ||.
 */
export const coordinate = (value: unknown) => (Number.isFinite(value) ? Math.round(value as number) : undefined);

function overlap(a: Rectangle, b: Rectangle): number {
  const width = Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x);
  const height = Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y);
  // Each side is raised to zero before multiplying; two negative sides of rectangles that lie
  // apart diagonally would otherwise give a positive area.
  return Math.max(0, width) * Math.max(0, height);
}

export const sameBounds = (a: Rectangle, b: Rectangle): boolean =>
  a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;

const isValid = ({ x, y, width, height }: Rectangle) =>
  [x, y, width, height].every(Number.isFinite) && width > 0 && height > 0;

/** The bounds for a window whose saved ones may be missing, broken or on a screen that is gone. */
export function fitBounds(
  saved: Partial<Rectangle>,
  rules: SizeRules,
  workAreas: Rectangle[],
  primary: Rectangle,
): FittedBounds {
  const usual = { width: positive(rules.width, 800), height: positive(rules.height, 600) };
  const areas = workAreas.filter(isValid);
  // Falls back from the primary screen to the first valid area, and then to a rectangle of the
  // window's own usual size at the origin.
  const fallback = isValid(primary) ? primary : (areas[0] ?? { x: 0, y: 0, ...usual });

  const [x, y] = [coordinate(saved.x), coordinate(saved.y)];
  const wanted = {
    x: x ?? fallback.x,
    y: y ?? fallback.y,
    width: positive(saved.width, usual.width),
    height: positive(saved.height, usual.height),
  };
  // Picks the screen that shows most of the window. The comparison starts at 0 and is strict, so a
  // screen without overlap is not chosen, and on a tie the earlier one stays.
  const best = areas.reduce<Rectangle | undefined>(
    (found, area) => (overlap(area, wanted) > (found ? overlap(found, wanted) : 0) ? area : found),
    undefined,
  );
  // Both coordinates must have been saved. One filled in from the fallback could overlap a screen
  // by chance, and the window is centred in that case.
  const placed = x !== undefined && y !== undefined && best !== undefined;
  const area = placed ? best : fallback;

  // The minimum gives way to a small screen: 1240 on a screen 1024 wide becomes 1024.
  const minWidth = Math.min(positive(rules.minWidth, 1), area.width);
  const minHeight = Math.min(positive(rules.minHeight, 1), area.height);
  const widest = Math.min(positive(rules.maxWidth, area.width), area.width);
  const highest = Math.min(positive(rules.maxHeight, area.height), area.height);
  // Math.max keeps the limits in order when a maximum is below the minimum, and the minimum then
  // wins: 1240 against a maximum of 1000 gives 1240.
  const width = clamp(positive(rules.fixedWidth, wanted.width), minWidth, Math.max(minWidth, widest));
  const height = clamp(wanted.height, minHeight, Math.max(minHeight, highest));
  // The size never exceeds the area here, so these last allowed positions are not before the
  // area's own start.
  const right = area.x + area.width - width;
  const bottom = area.y + area.height - height;
  return {
    bounds: {
      x: placed ? clamp(x, area.x, right) : area.x + Math.round((area.width - width) / 2),
      y: placed ? clamp(y, area.y, bottom) : area.y + Math.round((area.height - height) / 2),
      width,
      height,
    },
    minWidth,
    minHeight,
    ...(rules.maxWidth !== undefined && { maxWidth: widest }),
    ...(rules.maxHeight !== undefined && { maxHeight: highest }),
  };
}

/** A drag of an edge that changes the height only; at a top edge the bottom stays where it is. */
export function resizeVertically(
  current: Rectangle,
  proposed: Rectangle,
  edge: string,
  { minHeight = 1, maxHeight = Number.POSITIVE_INFINITY }: SizeRules,
  area: Rectangle,
): Rectangle {
  const lowest = Math.min(minHeight, area.height);
  const highest = Math.min(maxHeight, area.height);
  const bottom = current.y + current.height;
  const atTop = edge.startsWith('top');
  // At a top edge the room ends at the fixed bottom: with the bottom at 900 and the area starting
  // at 0, a proposed 990 becomes 900. The inner clamp keeps that room within the limits, so a
  // bottom very near the area's top still allows the minimum height.
  const height = clamp(proposed.height, lowest, atTop ? clamp(bottom - area.y, lowest, highest) : highest);
  // In that last case bottom - height lies above the area, so y stays at the area's top and the
  // bottom moves down instead.
  return { ...current, y: Math.max(area.y, atTop ? bottom - height : current.y), height };
}

/**
 * Centres first and then pulls the result into the area, so a parent hanging over the screen's
 * edge does not take the new window with it.
 */
export function centreOver(parent: Rectangle, { width, height }: Size, area: Rectangle): Rectangle {
  const x = parent.x + Math.round((parent.width - width) / 2);
  const y = parent.y + Math.round((parent.height - height) / 2);
  return {
    x: clamp(x, area.x, area.x + area.width - width),
    y: clamp(y, area.y, area.y + area.height - height),
    width,
    height,
  };
}
