/** The orders that wait for a companion's acceptance, floating over the page. */
export function CoachPendingOrderBadge() {
  return null;
}
