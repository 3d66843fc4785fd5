export type UnknownRecord = Record<string, unknown>;

/** A record out of JSON text or a value that is one already; nothing for text that can't be read, lists and the rest. */
export function readRecord(value: unknown): UnknownRecord | undefined {
  let read = value;
  if (typeof value === 'string') {
    try {
      read = JSON.parse(value);
    } catch {
      return undefined;
    }
  }
  return typeof read === 'object' && read !== null && !Array.isArray(read) ? (read as UnknownRecord) : undefined;
}

/** Text with more in it than blanks. */
export const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';
