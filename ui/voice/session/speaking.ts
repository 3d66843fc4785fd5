import type { Clock } from '../../kit/flow.ts';

const LOUD = 3;
const HOLD = 550;

/** Turns volume readings into marks that don't flicker between two words. */
export class Speaking {
  readonly #clock: Clock;
  readonly #mark: (userId: string, speaking: boolean) => void;
  /** Who is marked, with what calls off the end of the mark once it's quiet. */
  readonly #speaking = new Map<string, (() => void) | undefined>();

  constructor(clock: Clock, mark: (userId: string, speaking: boolean) => void) {
    this.#clock = clock;
    this.#mark = mark;
  }

  hear(userId: string, volume: number): void {
    if (volume >= LOUD) {
      this.#speaking.get(userId)?.();
      this.#speaking.set(userId, undefined);
      this.#mark(userId, true);
    } else if (this.#speaking.has(userId) && !this.#speaking.get(userId)) {
      const cancel = this.#clock.after(HOLD, () => this.silence(userId));
      this.#speaking.set(userId, cancel);
    }
  }

  /** Ends the mark at once. */
  silence(userId: string): void {
    this.#speaking.get(userId)?.();
    if (this.#speaking.delete(userId)) this.#mark(userId, false);
  }

  clear(): void {
    for (const userId of [...this.#speaking.keys()]) this.silence(userId);
  }
}
