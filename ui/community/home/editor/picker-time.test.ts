/*
 * Checks the picker's rules with bounds that begin and end within an hour, so that the first and
 * the last hour are each only partly open. The expected values are worked out by hand from those
 * bounds and from the popover's fixed height.
 */
import { describe, expect, test } from 'vitest';
import { clampDateTime, hourOptions, minuteOptions, parsePickerDateTime, popoverPlace } from './picker-time.ts';

const bounds = { min: '2026-03-07T09:05', max: '2026-03-14T07:05' };

describe('the time picker', () => {
  // The second value lies within the bounds by its day, but its seconds and zone make it
  // malformed, so it opens on the lower bound.
  test.each([
    ['', bounds.min],
    ['2026-03-09T10:00:00.000Z', bounds.min],
    ['2026-03-07T09:04', bounds.min],
    ['2026-03-08T02:30', '2026-03-08T02:30'],
    ['2026-03-14T09:00', bounds.max],
  ])('opens "%s" on %s', (value, working) => {
    expect(clampDateTime(value, bounds)).toBe(working);
  });

  test.each([
    [bounds.min, '09-23', '05-59'],
    ['2026-03-10T09:05', '00-23', '00-59'],
    [bounds.max, '00-07', '00-05'],
  ])('at %s the hours %s and the minutes %s can be chosen', (text, ...spans) => {
    const time = parsePickerDateTime(text);
    const offered = [hourOptions(time, bounds), minuteOptions(time, bounds)].map((all) =>
      all.filter((one) => !one.disabled),
    );
    expect(offered.map((options) => `${options[0]?.value}-${options.at(-1)?.value}`)).toEqual(spans);
  });

  // 366 is the smallest top with room above: 366 - 346 - 8 = 12. At 365 the popover goes below,
  // where the window's height limits it to 720 - 346 - 12 = 362.
  test.each([
    [366, 1240, { left: 680, top: 12, width: 320 }],
    [365, 1240, { left: 680, top: 362, width: 320 }],
    [100, 300, { left: 12, top: 148, width: 276 }],
  ])('places the popover of a button at %i in a window %i wide', (top, innerWidth, place) => {
    expect(popoverPlace({ top, bottom: top + 40, right: 1000 }, { innerWidth, innerHeight: 720 })).toEqual(place);
  });
});
