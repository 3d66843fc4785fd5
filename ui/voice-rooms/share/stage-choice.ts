/** Which shared screen covers the grid. */
export interface StageChoice {
  readonly id?: string;
  /** The user has gone back to the grid: no share takes the stage by itself. */
  readonly dismissed: boolean;
}

export const EMPTY_STAGE: StageChoice = { dismissed: false };
export const DISMISSED_STAGE: StageChoice = { dismissed: true };

/** The choice as the watched shares leave it; the same object when nothing changes. */
export function settleStage(choice: StageChoice, watched: readonly string[]): StageChoice {
  if (watched.length === 0) return EMPTY_STAGE;
  if (choice.dismissed || (choice.id !== undefined && watched.includes(choice.id))) return choice;
  return { id: watched[0], dismissed: false };
}
