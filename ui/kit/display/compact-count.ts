/** A count in few characters: "9999", "3w", "1.2w". */
export function formatCompactCount(count: number): string {
  if (count < 10_000) return String(count);
  const quotient = count / 10_000;
  return `${Number.isInteger(quotient) ? quotient : quotient.toFixed(1)}w`;
}
