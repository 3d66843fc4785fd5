/** The advertisement of the start, at most once for each window session. */
export function StartupAdvertisementDialog(_: { userId: string }) {
  return null;
}
