import { type Clock, unlessAborted } from '../../kit/flow.ts';
import type { RoomCredentials } from '../rtc/adapter.ts';

/** Aborts the pending steps of a connection that was replaced or left. Never shown to the user. */
export class Overtaken extends Error {
  override name = 'Overtaken';
}

/** Aborts the pending steps of a connection that lost the network. */
export class ConnectionLost extends Error {
  override name = 'ConnectionLost';
}

/** The lifetime of one RTC client, from fetching its credentials until it is destroyed. */
export class Connection {
  readonly #end = new AbortController();
  readonly #clock: Clock;
  credentials?: RoomCredentials;
  /** When the client was created. */
  since = 0;
  /** The client has entered the room. */
  entered = false;
  /** The SDK's last connection state was "DISCONNECTED". */
  down = false;
  /** Cancels the timer that treats a socket that stays down as lost. */
  cancelLoss?: () => void;
  /** The credentials expired before the entry was complete. */
  expired = false;
  /** The users that this client has seen in the room. */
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

  /** A timer that is cancelled with the connection. Returns a function that cancels it earlier. */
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
   * Awaits work, but rejects when the connection ends: the SDK and the network can both hang. After the end no work is
   * started, since it would affect the next client.
   */
  async until<T>(begin: () => Promise<T>): Promise<T> {
    this.throwIfOver();
    const result = await unlessAborted(begin(), this.#end.signal);
    this.throwIfOver();
    return result;
  }
}
