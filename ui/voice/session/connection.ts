import { type Clock, unlessAborted } from '../../kit/flow.ts';
import type { RoomCredentials } from '../rtc/adapter.ts';

/** Ends the pending steps of a connection that was replaced or left. It is never shown. */
export class Overtaken extends Error {
  override name = 'Overtaken';
}

/** Ends the pending steps of a connection that the network has cut off. */
export class ConnectionLost extends Error {
  override name = 'ConnectionLost';
}

/** The time of one client in a room, from fetching its credentials until it is let go. */
export class Connection {
  readonly #end = new AbortController();
  readonly #clock: Clock;
  credentials?: RoomCredentials;
  /** When the client was made. */
  since = 0;
  /** The room has let the client in. */
  entered = false;
  /** The SDK's last word on its socket was "DISCONNECTED". */
  down = false;
  /** Calls off the timer that counts a socket that stays down as lost. */
  cancelLoss?: () => void;
  /** The credentials ran out before the entry was complete. */
  expired = false;
  /** Everybody whom the client has met in the room. */
  readonly found = new Set<string>();

  constructor(clock: Clock) {
    this.#clock = clock;
  }

  get over(): boolean {
    return this.#end.signal.aborted;
  }

  end(reason: Error = new Overtaken()): void {
    this.#end.abort(reason);
  }

  throwIfOver(): void {
    this.#end.signal.throwIfAborted();
  }

  /** A timer that ends with the connection. Returns what cancels it earlier. */
  after(ms: number, run: () => void): () => void {
    const { signal } = this.#end;
    if (signal.aborted) return () => {};
    const cancel = () => {
      stop();
      signal.removeEventListener('abort', cancel);
    };
    const stop = this.#clock.after(ms, () => {
      cancel();
      run();
    });
    signal.addEventListener('abort', cancel);
    return cancel;
  }

  /**
   * What is awaited for a client ends with it: neither the SDK nor the network always answers. Afterwards nothing is
   * begun, since it would reach the next client.
   */
  async until<T>(begin: () => Promise<T>): Promise<T> {
    this.throwIfOver();
    const result = await unlessAborted(begin(), this.#end.signal);
    this.throwIfOver();
    return result;
  }
}
