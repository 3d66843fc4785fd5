/** The time picker's rules. Its values are `YYYY-MM-DDTHH:MM` strings, which sort chronologically. */
import type { SelectOption } from '../../../kit/controls/behaviour/select-search.ts';
import { twoDigits } from '../../../kit/display/time-text.ts';

export interface Bounds {
  min: string;
  max: string;
}

export interface PickerDateTime {
  day: string;
  hour: string;
  minute: string;
}

/**
 * Checks the shape and the range of each part, but not the length of the month: `2026-02-31T10:00`
 * passes.
 */
export const isPickerDateTime = (text: string): boolean =>
  /^\d{4}-(0[1-9]|1[0-2])-(0[1-9]|[12]\d|3[01])T([01]\d|2[0-3]):[0-5]\d$/.test(text);

/**
 * Cuts by position without checking, so the text must already have the picker's shape, as the
 * result of `clampDateTime` has if the bounds do.
 */
export const parsePickerDateTime = (text: string): PickerDateTime => ({
  day: text.slice(0, 10),
  hour: text.slice(11, 13),
  minute: text.slice(14, 16),
});

export const formatPickerDateTime = ({ day, hour, minute }: PickerDateTime): string => `${day}T${hour}:${minute}`;

/** A malformed value returns the lower bound. */
export const clampDateTime = (text: string, { min, max }: Bounds): string =>
  !isPickerDateTime(text) || text < min ? min : text > max ? max : text;

const numbers = (count: number) => Array.from({ length: count }, (_, index) => twoDigits(index));

/**
 * An hour stays open if any of its minutes is within the bounds, hence its last minute is compared
 * with `min` and its first with `max`. With `min` at 09:05, 09:59 keeps hour 09 open on that day,
 * while 08:59 closes 08.
 */
export const hourOptions = ({ day }: PickerDateTime, { min, max }: Bounds): SelectOption[] =>
  numbers(24).map((hour) => ({
    value: hour,
    label: `${hour} 时`,
    disabled: `${day}T${hour}:59` < min || `${day}T${hour}:00` > max,
  }));

export const minuteOptions = (time: PickerDateTime, bounds: Bounds): SelectOption[] =>
  numbers(60).map((minute) => {
    // Clamping leaves a text unchanged only if it is well formed and within the bounds.
    const text = formatPickerDateTime({ ...time, minute });
    return { value: minute, label: `${minute} 分`, disabled: clampDateTime(text, bounds) !== text };
  });

/**
 * The placement relies on this number without measuring the popover, so the rendered height must
 * match it.
 */
export const POPOVER_HEIGHT = 346;

/** Above the button if it fits, else below; right-aligned with it. */
export function popoverPlace(
  button: Pick<DOMRect, 'top' | 'right' | 'bottom'>,
  window: { innerWidth: number; innerHeight: number },
) {
  const width = Math.min(320, window.innerWidth - 24);
  const left = Math.min(Math.max(12, button.right - width), window.innerWidth - width - 12);
  const above = button.top - POPOVER_HEIGHT - 8;
  // A popover that would pass the window's lower edge moves up, over the button if need be. In a
  // window too low for it, the limit of 12 below keeps its top in view.
  const below = Math.min(button.bottom + 8, window.innerHeight - POPOVER_HEIGHT - 12);
  return { left, top: above >= 12 ? above : Math.max(12, below), width };
}
