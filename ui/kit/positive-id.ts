/** The id in a number or in the text of an address, a key or a peer: whole, above 0 and without a leading zero. */
export function positiveId(value: unknown): number | undefined {
  const id = typeof value === 'string' && /^[1-9]\d*$/.test(value) ? Number(value) : value;
  return Number.isSafeInteger(id) && (id as number) > 0 ? (id as number) : undefined;
}
