// Computes the number of tiles in each row of a voice channel, and their size.
import { clamp } from '../../kit/clamp.ts';

type ViewportMode = 'small' | 'standard' | 'fullscreen';

interface VoiceGridLayout {
  viewportMode: ViewportMode;
  /** Tiles per row, from the top. */
  rowSizes: number[];
  /** The longest row. */
  columns: number;
  gap: number;
  padding: number;
  tileWidth: number;
  compact: boolean;
}

interface VoiceGridCell {
  participantIndex: number;
  row: number;
  /** The first of the two half-columns that the tile spans. Both count from 1. */
  column: number;
}

const TILE_RATIO = 33 / 20;
const COMPACT_BELOW = 360;
const LARGEST_PRESET = 200;

/** Rows that roughly match the window's aspect ratio, and differ by one tile at most. */
function crowdRows(count: number): number[] {
  const rows = Math.ceil(count / Math.round(Math.sqrt(count * 0.9)));
  return Array.from({ length: rows }, (_, row) => Math.ceil((count - row) / rows));
}

/** By count, where three tiles fit in a row. The other counts fill rows of three. */
export const VOICE_GRID_ROW_PRESETS: Readonly<Record<number, readonly number[]>> = {
  2: [1, 1],
  3: [2, 1],
  4: [2, 2],
  5: [2, 2, 1],
  6: [2, 2, 2],
  7: [2, 3, 2],
  ...Object.fromEntries(Array.from({ length: LARGEST_PRESET - 9 }, (_, above) => [10 + above, crowdRows(10 + above)])),
};

/** For one to nine tiles; the last value also applies to more. */
const VOICE_GRID_MAX_TILE_WIDTH: Readonly<Record<ViewportMode, readonly number[]>> = {
  small: [640, 440, 390, 390, 340, 340, 280, 280, 280],
  standard: [860, 640, 560, 560, 480, 480, 400, 400, 400],
  fullscreen: [1200, 820, 760, 760, 620, 620, 540, 540, 540],
};

const SPACING = {
  small: { gap: 10, padding: 12 },
  standard: { gap: 12, padding: 16 },
  fullscreen: { gap: 16, padding: 24 },
};

/** `width` and `height` are the main area's, 0 until it is measured. */
export function computeVoiceGridLayout(width: number, height: number, count: number): VoiceGridLayout {
  const below = (size: number, limit: number) => size > 0 && size < limit;
  const isSmall = below(width, 820) || below(height, 560);
  const viewportMode = isSmall ? 'small' : width >= 1280 && height >= 760 ? 'fullscreen' : 'standard';

  const perRow = below(width, 700) ? 2 : 3;
  const preset = perRow === 3 ? VOICE_GRID_ROW_PRESETS[count] : undefined;
  const rowSizes = preset
    ? [...preset]
    : Array.from({ length: Math.ceil(count / perRow) }, (_, row) => Math.min(perRow, count - row * perRow));
  const columns = Math.max(1, ...rowSizes);

  const { gap, padding } = SPACING[viewportMode];
  const spaceEach = (size: number, tiles: number) =>
    size > 0 ? (size - 2 * padding - gap * (tiles - 1)) / tiles : Infinity;
  const largest = VOICE_GRID_MAX_TILE_WIDTH[viewportMode][clamp(count, 1, 9) - 1] ?? Infinity;
  const fitting = Math.min(
    largest,
    spaceEach(width, columns),
    spaceEach(height, Math.max(1, rowSizes.length)) * TILE_RATIO,
  );
  const tileWidth = Math.max(1, Math.floor(fitting));
  return { viewportMode, rowSizes, columns, gap, padding, tileWidth, compact: tileWidth < COMPACT_BELOW };
}

/** Half-columns allow a shorter row to be centred below a longer one. */
export function placeVoiceGridCells({ rowSizes, columns }: VoiceGridLayout): VoiceGridCell[] {
  return rowSizes
    .flatMap((size, row) =>
      Array.from({ length: size }, (_, k) => ({ row: row + 1, column: columns - size + 1 + 2 * k })),
    )
    .map((cell, participantIndex) => ({ participantIndex, ...cell }));
}
