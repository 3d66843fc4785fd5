/** Time and date formats, in the local time zone. */

export const twoDigits = (value: number): string => String(Math.floor(value)).padStart(2, '0');

/** `clockText(1, 2, 5)` is `01:02:05`. */
export const clockText = (...parts: number[]): string => parts.map(twoDigits).join(':');

/** `09:05` */
export const hourAndMinute = (date: Date): string => clockText(date.getHours(), date.getMinutes());

/** `3月9日` */
export const monthAndDay = (date: Date): string => `${date.getMonth() + 1}月${date.getDate()}日`;

/** `2026年3月9日` */
export const longDate = (date: Date): string => `${date.getFullYear()}年${monthAndDay(date)}`;

/** `2026/03/09` */
export const numericDate = (date: Date): string =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(twoDigits).join('/');

/** `2026/03/09 08:05`; empty for an invalid date. */
export const numericDateTime = (date: Date): string =>
  Number.isNaN(date.getTime()) ? '' : `${numericDate(date)} ${hourAndMinute(date)}`;
