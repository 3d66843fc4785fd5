/** Converts amounts typed in yuan to cents. */

const HIGHEST_PRICE = 1_000_000;

const asPrice = (cents: number) => (cents >= 1 && cents <= HIGHEST_PRICE ? cents : undefined);

/** Rounds to the nearest cent, half up; not finite for non-numeric text. */
// In floating point 1.005 × 100 is just below the half, so drop the last digits first.
export const roundedCents = (text: string): number => Math.round(Number((Number(text) * 100).toPrecision(15)));

/** An hourly price, rounded; undefined outside 0.01 to 10000 yuan. */
export const priceCents = (text: string): number | undefined => asPrice(roundedCents(text));

/** A quoted price is never rounded: only digits with at most two decimals count. */
export function quoteCents(text: string): number | undefined {
  const [, yuan, decimals = ''] = /^(\d+)(?:\.(\d{1,2}))?$/.exec(text.trim()) ?? [];
  return asPrice(Number(yuan) * 100 + Number(decimals.padEnd(2, '0')));
}

/** For a number field that takes a price. */
export const PRICE_INPUT = { type: 'number', min: 0.01, max: HIGHEST_PRICE / 100, step: 0.01 } as const;
