/** Publish and end times are wall-clock texts (`YYYY-MM-DDTHH:MM`) in UTC+8, whatever the machine's zone is. */

import { numericDateTime } from '../../kit/display/time-text.ts';

const BEIJING_OFFSET = 8 * 3_600_000;
const WITHOUT_ZONE = /^\d{4}-\d\d-\d\dT\d\d:\d\d(:\d\d(\.\d+)?)?$/;

/** Epoch milliseconds, or NaN. A time without a zone is read in UTC+8. */
export const parsePostTime = (text: string): number => Date.parse(WITHOUT_ZONE.test(text) ? `${text}+08:00` : text);

export const formatBeijingDateTime = (time: number): string =>
  new Date(time + BEIJING_OFFSET).toISOString().slice(0, 16);

/** Converts a service timestamp to the editor's field format. An invalid one is returned unchanged. */
export function toBeijingDateTime(text: string): string {
  const time = parsePostTime(text);
  return Number.isNaN(time) ? text : formatBeijingDateTime(time);
}

const dayFormat = new Intl.DateTimeFormat('zh-CN', { month: '2-digit', day: '2-digit' });

export function formatRelativePostTime(text: string, now = Date.now()): string {
  const time = parsePostTime(text);
  const minutes = Math.floor((now - time) / 60_000);
  if (!(minutes >= 1)) return '刚刚';
  if (minutes < 60) return `${minutes}分钟前`;
  if (minutes < 24 * 60) return `${Math.floor(minutes / 60)}小时前`;
  if (minutes < 7 * 24 * 60) return `${Math.floor(minutes / (24 * 60))}天前`;
  return dayFormat.format(time);
}

/** `2024/05/01 14:03` in the local time zone. */
export const formatCommunityDateTime = (text: string): string => numericDateTime(new Date(parsePostTime(text)));
