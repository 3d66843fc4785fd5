// Parses request fields: a value of the wrong type counts as missing.
import { Refusal } from './api.ts';

export const text = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

export function whole(value: unknown): number | undefined {
  const number = typeof value === 'string' && value !== '' ? Number(value) : value;
  return Number.isSafeInteger(number) ? (number as number) : undefined;
}

export const list = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Four digits, or empty to remove the lock. */
export function lockCode(value: unknown): string {
  const code = text(value);
  if (code !== '' && !/^\d{4}$/.test(code)) throw new Refusal('密码必须是 4 位数字');
  return code;
}

/** One page of a list, selected by the `page` and `page_size` parameters. */
export function paged<T>(all: T[], query: URLSearchParams, size = 20) {
  const page = Math.max(1, whole(query.get('page')) ?? 1);
  const page_size = Math.min(500, Math.max(1, whole(query.get('page_size')) ?? size));
  return { list: all.slice((page - 1) * page_size, page * page_size), total: all.length, page, page_size };
}
