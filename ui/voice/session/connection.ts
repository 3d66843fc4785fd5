import { unlessAborted } from '../../kit/flow.ts';
import type { RoomCredentials } from '../rtc/adapter.ts';

/** Why a step of a connection ended that somebody let go; nobody needs to hear of it. */
export class Overtaken extends Error {
  override name = 'Overtaken';
}

/** The time of one client in a room, from fetching its credentials until it is let go. */
export class Connection {
  readonly #end = new AbortController();
  credentials?: RoomCredentials;
  /** When the client was made. */
  since = 0;
  /** Everybody whom the client has met in the room. */
  readonly found = new Set<string>();

  get over(): boolean {
    return this.#end.signal.aborted;
  }

  end(): void {
    this.#end.abort(new Overtaken());
  }

  /**
   * What is awaited for a client ends with it: neither the SDK nor the network always answers. Afterwards nothing is
   * begun, since it would reach the next client.
   */
  async until<T>(begin: () => Promise<T>): Promise<T> {
    this.#end.signal.throwIfAborted();
    return unlessAborted(begin(), this.#end.signal);
  }
}
