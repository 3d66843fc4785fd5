import type { Clock } from '../../kit/flow.ts';

const LOUD = 3;
const HOLD = 550;
/** Readings of different users at most this far apart belong to the same batch. */
const SAME_READING = 20;

/** Turns volume readings into speaking marks that don't flicker between words. */
export class Speaking {
  readonly #clock: Clock;
  readonly #mark: (userIds: readonly string[], speaking: boolean) => void;
  /** The marked users; for those now silent, since when, and a function that cancels the mark's removal. */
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

  /** Users who fell silent together lose their marks in one update, so that the screens render once. */
  #endHold(since: number): void {
    const together = [...this.#speaking].filter(([, quiet]) => quiet && Math.abs(quiet.since - since) <= SAME_READING);
    this.silence(...together.map(([userId]) => userId));
  }

  /** Removes the marks at once. */
  silence(...userIds: string[]): void {
    for (const userId of userIds) this.#speaking.get(userId)?.cancel();
    const marked = userIds.filter((userId) => this.#speaking.delete(userId));
    if (marked.length > 0) this.#mark(marked, false);
  }

  clear(): void {
    this.silence(...this.#speaking.keys());
  }
}
