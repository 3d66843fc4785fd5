/** Tells the service that an approved companion's client is alive. Draws nothing. */
export function CompanionPresence() {
  return null;
}
