/*
 * Checks the path from raw samples to lit bars, and the labels of the microphone options.
 */
import { describe, expect, test } from 'vitest';
import { litBars } from './level-bars.tsx';
import { levelOf } from './mic-level-meter.ts';
import { micOptions } from './mic-options.ts';

describe('the microphone test', () => {
  // For [112, 144] each sample is 16/128 = 0.125 from the centre; times 2.2 that is 0.275, which
  // exceeds place/30 for places 0 to 8, so 9 bars.
  test.each([
    [[], 0],
    [[128, 128], 0],
    [[112, 144], 9],
    [[0, 255], 30],
  ])('the samples %j light %i bars', (samples, bars) => {
    expect(litBars(levelOf(Uint8Array.from(samples)))).toBe(bars);
  });

  test('labels a missing device as missing, and numbers unnamed ones', () => {
    const devices = [
      { deviceId: 'a', label: '耳麦' },
      { deviceId: 'b', label: '' },
    ];
    const labels = micOptions('gone', devices).map(({ label }) => label);
    expect(labels).toEqual(['默认麦克风', '当前麦克风（不可用）', '耳麦', '麦克风 2']);
  });
});
