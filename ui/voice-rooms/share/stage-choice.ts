/** Which shared screen covers the grid. */
interface StageChoice {
  readonly id?: string;
  /** The user has gone back to the grid, so no share is staged automatically. */
  readonly dismissed: boolean;
}

export const EMPTY_STAGE: StageChoice = { dismissed: false };
export const DISMISSED_STAGE: StageChoice = { dismissed: true };

/** Reconciles the choice with the watched shares; returns the same object if nothing changes. */
export function settleStage(choice: StageChoice, watched: readonly string[]): StageChoice {
  if (watched.length === 0) return EMPTY_STAGE;
  if (choice.dismissed || (choice.id !== undefined && watched.includes(choice.id))) return choice;
  return { id: watched[0], dismissed: false };
}
