import type { Clock } from '../../kit/flow.ts';
import type { VoiceStore } from '../session/state.ts';

/** A share that returns within this time stays listed: changing its settings stops and restarts it. */
const REMOVAL_WAIT = 5000;

/** The other users' screen shares, and which of them the user watches. The tiles start and stop playback themselves. */
export class RemoteShares {
  readonly #clock: Clock;
  readonly #state: VoiceStore;
  readonly #removals = new Map<string, () => void>();

  constructor(clock: Clock, state: VoiceStore) {
    this.#clock = clock;
    this.#state = state;
  }

  available(userId: string): void {
    this.#cancelRemoval(userId);
    this.#state.countShareStream(userId);
    const { remoteScreenSharers: sharers } = this.#state.get();
    if (!sharers.includes(userId)) this.#state.patch({ remoteScreenSharers: [...sharers, userId] });
  }

  unavailable(userId: string): void {
    if (this.#removals.has(userId)) return;
    const cancel = this.#clock.after(REMOVAL_WAIT, () => this.#remove(userId));
    this.#removals.set(userId, cancel);
  }

  /** The sharer announced the end of the share. */
  stopped(userId: string): void {
    this.#remove(userId);
    const shareStreamVersions = new Map(this.#state.get().shareStreamVersions);
    if (shareStreamVersions.delete(userId)) this.#state.patch({ shareStreamVersions });
  }

  subscribe(userId: string): void {
    const { subscribedScreenSharers: watched } = this.#state.get();
    if (!watched.includes(userId)) this.#state.patch({ subscribedScreenSharers: [...watched, userId] });
  }

  unsubscribe(userId: string): void {
    const { subscribedScreenSharers: watched } = this.#state.get();
    if (watched.includes(userId)) this.#state.patch({ subscribedScreenSharers: watched.filter((id) => id !== userId) });
  }

  /** The next client reports the shares that continue, but not those that end meanwhile. */
  suspend(): void {
    for (const userId of this.#state.get().remoteScreenSharers) this.unavailable(userId);
  }

  end(): void {
    for (const userId of this.#removals.keys()) this.#cancelRemoval(userId);
  }

  #remove(userId: string): void {
    this.#cancelRemoval(userId);
    const { remoteScreenSharers: sharers } = this.#state.get();
    if (sharers.includes(userId)) this.#state.patch({ remoteScreenSharers: sharers.filter((id) => id !== userId) });
  }

  #cancelRemoval(userId: string): void {
    this.#removals.get(userId)?.();
    this.#removals.delete(userId);
  }
}
