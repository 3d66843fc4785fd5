// Seeded pseudo-random choices, identical in every run.

export function hash(text: string): number {
  let state = 2166136261;
  for (const sign of text) state = Math.imul(state ^ (sign.codePointAt(0) ?? 0), 16777619);
  state = Math.imul(state ^ (state >>> 16), 2246822507);
  return (state ^ (state >>> 13)) >>> 0;
}

/** The item at any integer index, wrapping around the list. */
export const nth = <Item>(items: readonly Item[], index: number) =>
  items[Math.abs(Math.trunc(index)) % items.length] as Item;

/** The value of the first matching pattern. */
export const byWords = <Item>(table: readonly (readonly [RegExp, Item])[], text: string) =>
  table.find(([pattern]) => pattern.test(text))?.[1];

export interface Dice {
  /** A whole number, both ends included. */
  roll(from: number, to: number): number;
  pick<Item>(items: readonly Item[]): Item;
}

export function dice(seed: string | number): Dice {
  let count = 0;
  const next = () => hash(`${count++}/${seed}`);
  return { roll: (from, to) => from + (next() % (to - from + 1)), pick: (items) => nth(items, next()) };
}
