import { attempt } from './attempt.ts';

// Readers for untrusted input: a value of the wrong type counts as missing, like null.
export type UnknownRecord = Record<string, unknown>;

export const isRecord = (value: unknown): value is UnknownRecord =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Reads an object or its JSON text; undefined for invalid JSON, arrays and other values. */
export function readRecord(value: unknown): UnknownRecord | undefined {
  const read = typeof value === 'string' ? attempt(() => JSON.parse(value)) : value;
  return isRecord(read) ? read : undefined;
}

/** A string that isn't blank. */
export const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';

export const asText = (value: unknown): string | undefined => (typeof value === 'string' ? value : undefined);

export const asNumber = (value: unknown): number | undefined =>
  typeof value === 'number' && Number.isFinite(value) ? value : undefined;

/** For ids and names, which may come as numbers. Empty when missing. */
export const textOf = (value: unknown): string => asText(value) ?? asNumber(value)?.toString() ?? '';

/** Empty when missing. */
export const trimmedText = (value: unknown): string => asText(value)?.trim() ?? '';

const EMPTY: never[] = [];

/** Returns a valid list unchanged and a shared empty one otherwise, so the result is a stable hook dependency. */
export function listOf<T>(value: readonly T[] | null | undefined): T[];
export function listOf(value: unknown): unknown[];
export function listOf(value: unknown): unknown[] {
  return Array.isArray(value) ? value : EMPTY;
}

/** The records of a list, without entries of any other kind. */
export function recordsOf<T extends object>(value: readonly T[] | null | undefined): T[];
export function recordsOf(value: unknown): UnknownRecord[];
export function recordsOf(value: unknown): unknown[] {
  const list = listOf(value);
  return list.every(isRecord) ? list : list.filter(isRecord);
}

/** Removes null fields and null list entries at every depth, so that defaults and optional types apply. */
export function withoutNulls(value: unknown): unknown {
  if (Array.isArray(value)) return value.filter((entry) => entry !== null).map(withoutNulls);
  if (!isRecord(value)) return value;
  // A plain loop for speed: a response can hold thousands of records.
  const kept: UnknownRecord = {};
  for (const name of Object.keys(value)) {
    if (value[name] !== null && name !== '__proto__') kept[name] = withoutNulls(value[name]);
  }
  return kept;
}
