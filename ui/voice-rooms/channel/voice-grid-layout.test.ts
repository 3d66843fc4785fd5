/*
 * Checks the row and size calculation at its limits, the completeness of the row presets, and the
 * centring of short rows.
 */
import { describe, expect, it } from 'vitest';
import { computeVoiceGridLayout, placeVoiceGridCells, VOICE_GRID_ROW_PRESETS } from './voice-grid-layout.ts';

describe('the voice grid', () => {
  // At width 752 two columns leave (752 - 24 - 10) / 2 = 359, just compact; 754 gives 360, which
  // is not.
  it.each([
    [0, 0, 1, { viewportMode: 'standard', tileWidth: 860 }],
    [650, 600, 5, { viewportMode: 'small', rowSizes: [2, 2, 1] }],
    [700, 600, 8, { rowSizes: [3, 3, 2] }],
    [1280, 760, 4, { viewportMode: 'fullscreen', rowSizes: [2, 2], gap: 16, padding: 24 }],
    [1279, 760, 4, { viewportMode: 'standard' }],
    [1400, 559, 4, { viewportMode: 'small' }],
    [752, 900, 4, { tileWidth: 359, compact: true }],
    [754, 900, 4, { tileWidth: 360, compact: false }],
    [940, 624, 50, { columns: 7, tileWidth: 104 }],
  ])('lays out %i x %i with %i tiles', (width, height, count, expected) => {
    // Compares only the fields listed in the row.
    expect(computeVoiceGridLayout(width, height, count)).toMatchObject(expected);
  });

  it('has a cell for every tile in each preset', () => {
    // Object keys are strings, hence `Number(count)`.
    for (const [count, rows] of Object.entries(VOICE_GRID_ROW_PRESETS)) {
      expect(rows.reduce((sum, size) => sum + size)).toBe(Number(count));
    }
  });

  it('centres shorter rows', () => {
    // Rows of 2, 3 and 2: the short ones start at half-column 3 - 2 + 1 = 2.
    const cells = placeVoiceGridCells(computeVoiceGridLayout(940, 829, 7));
    expect(cells.map(({ row, column }) => `${row}:${column}`).join(' ')).toBe('1:2 1:4 2:1 2:3 2:5 3:2 3:4');
  });
});
