/** A type guard for a value received over IPC. */
export type Shape<T> = (value: unknown) => value is T;

export const text: Shape<string> = (value) => typeof value === 'string';
export const number: Shape<number> = (value): value is number => Number.isFinite(value);
export const flag: Shape<boolean> = (value) => typeof value === 'boolean';
export const anything: Shape<unknown> = (value): value is unknown => true;

/** Null counts as missing; the main process removes it before a handler sees it. */
export const optional =
  <T>(shape: Shape<T>): Shape<T | undefined> =>
  (value): value is T | undefined =>
    value === undefined || value === null || shape(value);

export const nullable =
  <T>(shape: Shape<T>): Shape<T | null> =>
  (value) =>
    value === null || shape(value);

export const listOf =
  <T>(shape: Shape<T>): Shape<T[]> =>
  (value): value is T[] =>
    Array.isArray(value) && value.every(shape);

export const oneOf =
  <T extends string>(...texts: T[]): Shape<T> =>
  (value): value is T =>
    texts.includes(value as T);

/** Extra fields are allowed: a page may be newer than the main process. */
export const record =
  <T extends object>(fields: { [Field in keyof T]-?: Shape<T[Field]> }): Shape<T> =>
  (value): value is T =>
    typeof value === 'object' &&
    value !== null &&
    Object.entries(fields).every(([field, shape]) =>
      (shape as Shape<unknown>)((value as Record<string, unknown>)[field]),
    );
