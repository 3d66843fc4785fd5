import type { Clock } from '../../kit/flow.ts';

const LOUD = 3;
const HOLD = 550;
/** The readings of all users come together, at most this far apart. */
const SAME_READING = 20;

/** Turns volume readings into marks that don't flicker between two words. */
export class Speaking {
  readonly #clock: Clock;
  readonly #mark: (userIds: readonly string[], speaking: boolean) => void;
  /** Who is marked; for the quiet ones since when, and what calls off the end of the mark. */
  readonly #speaking = new Map<string, { since: number; cancel: () => void } | undefined>();

  constructor(clock: Clock, mark: (userIds: readonly string[], speaking: boolean) => void) {
    this.#clock = clock;
    this.#mark = mark;
  }

  hear(userId: string, volume: number): void {
    if (volume >= LOUD) {
      this.#speaking.get(userId)?.cancel();
      this.#speaking.set(userId, undefined);
      this.#mark([userId], true);
    } else if (this.#speaking.has(userId) && !this.#speaking.get(userId)) {
      const since = this.#clock.now();
      this.#speaking.set(userId, { since, cancel: this.#clock.after(HOLD, () => this.#endHold(since)) });
    }
  }

  /** Those who fell quiet together lose their marks in one change, so that the screens are drawn once. */
  #endHold(since: number): void {
    const together = [...this.#speaking].filter(([, quiet]) => quiet && Math.abs(quiet.since - since) <= SAME_READING);
    this.silence(...together.map(([userId]) => userId));
  }

  /** Ends the marks at once. */
  silence(...userIds: string[]): void {
    for (const userId of userIds) this.#speaking.get(userId)?.cancel();
    const marked = userIds.filter((userId) => this.#speaking.delete(userId));
    if (marked.length > 0) this.#mark(marked, false);
  }

  clear(): void {
    this.silence(...this.#speaking.keys());
  }
}
