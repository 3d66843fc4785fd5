/** The real-name check. Name and number belong in their form's state only: never in storage, logs or a cache. */
export const ID_CARD_PATTERN = /^(\d{15}|\d{17}[\dXx])$/;

export interface IdCardCheckResult {
  /** Whether the name matches the number. */
  consistent?: boolean;
  /** The reason for a failure: 1 mismatch, 2 no such identity. */
  result?: number;
  /** The service's description of the result. */
  desc?: string;
}
