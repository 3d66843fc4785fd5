import { describe, expect, test } from 'vitest';
import { getAdvertisementAspectRatio, getAdvertisementCarouselInterval } from './advertisement.ts';

describe('advertisement slots', () => {
  test.each([
    ['carousel', 0, 2, 1000],
    ['carousel', 7200, 2, 3_600_000],
    ['carousel', undefined, 2, 5000],
    ['carousel', 5, 1, undefined],
    ['single', 5, 2, undefined],
  ])('the carousel interval for the mode %s, with %s s and %i advertisements', (mode, seconds, count, interval) => {
    expect(getAdvertisementCarouselInterval(mode, seconds, count)).toBe(interval);
  });

  test('a slot without a size has the default aspect ratio', () => {
    expect([getAdvertisementAspectRatio(480, 240), getAdvertisementAspectRatio(0, 300)]).toEqual([
      '480 / 240',
      '28 / 13',
    ]);
  });
});
