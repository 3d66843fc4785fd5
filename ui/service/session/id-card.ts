/** The real-name check. Name and number belong in their form's state only: never in storage, logs or a cache. */
export const ID_CARD_PATTERN = /^(\d{15}|\d{17}[\dXx])$/;

export interface IdCardCheckResult {
  /** Name and number belong together. */
  consistent?: boolean;
  /** Why not: 1 they don't match, 2 no such identity. */
  result?: number;
  /** The service's own wording of that. */
  desc?: string;
}
