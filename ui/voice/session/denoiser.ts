import { serialLane } from '../../kit/flow.ts';
import type { RoomAdapter } from '../rtc/adapter.ts';
import type { Connection } from './connection.ts';

/**
 * One client's noise-reduction plugin. Each start makes a network request, so it has its own queue: closing the
 * microphone never waits for it.
 */
export class Denoiser {
  /** A start has failed. Retrying at each press of the talk key would cut off the first words. */
  refused = false;
  readonly #rtc: RoomAdapter;
  readonly #connection: Connection;
  /** The SDK captures the microphone again at each start and stop. */
  readonly #beforeCapture: () => Promise<void>;
  readonly #lane = serialLane();
  #running = false;

  constructor(rtc: RoomAdapter, connection: Connection, beforeCapture: () => Promise<void>) {
    this.#rtc = rtc;
    this.#connection = connection;
    this.#beforeCapture = beforeCapture;
  }

  /** Rejects with the plugin's error; after that it does nothing until `refused` is cleared. */
  start(): Promise<void> {
    return this.#lane(async () => {
      const { credentials } = this.#connection;
      if (this.#running || this.refused || !credentials) return;
      try {
        await this.#beforeCapture();
        await this.#connection.until(() => this.#rtc.startAIDenoiser(credentials));
        this.#running = true;
      } catch (error) {
        this.refused = true;
        throw error;
      }
    });
  }

  stop(): Promise<void> {
    return this.#lane(async () => {
      if (!this.#running) return;
      this.#running = false;
      await this.#beforeCapture()
        .then(() => this.#connection.until(() => this.#rtc.stopAIDenoiser()))
        .catch(() => {});
    });
  }
}
