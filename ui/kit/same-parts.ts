/** Shallow equality of two values, records or lists. */
export function sameParts(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  // `Object.getPrototypeOf` throws on null and undefined, so 0 stands in for them: its prototype
  // is `Number.prototype`, and they count as not plain.
  const plain = (value: unknown) => Array.isArray(value) || Object.getPrototypeOf(value ?? 0) === Object.prototype;
  if (!plain(a) || !plain(b) || Array.isArray(a) !== Array.isArray(b)) return false;
  const [left, right] = [Object.entries(a as object), b as Record<string, unknown>];
  return left.length === Object.keys(right).length && left.every(([name, value]) => Object.is(value, right[name]));
}
