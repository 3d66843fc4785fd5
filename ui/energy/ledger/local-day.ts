import { clockText, numericDate } from '../../kit/display/time-text.ts';

/** Local midnights; in a one-day range `from` equals `to`. */
export interface DateRange {
  from?: Date;
  to?: Date;
}

/** `2026-05-21` */
export const dayText = (date: Date) => numericDate(date).replaceAll('/', '-');

/** `2026-05-21 01:01:57` */
export const timeText = (date: Date) =>
  `${dayText(date)} ${clockText(date.getHours(), date.getMinutes(), date.getSeconds())}`;

/** Parses a date or a date and time, as local time unless the text names a zone. */
export function readLocalTime(text: string): Date {
  // `Date` would parse a date without a time as UTC.
  if (/^\d{4}-\d\d-\d\d$/.test(text)) return new Date(`${text}T00:00`);
  return new Date(text.includes('T') ? text : text.replace(' ', 'T'));
}

export const startOfDay = (date: Date, daysLater = 0) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + daysLater);
export const endOfDay = (date: Date) => new Date(startOfDay(date, 1).getTime() - 1);
