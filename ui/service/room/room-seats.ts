import { type Clock, retry, serialLane, withWaits } from '../../kit/flow.ts';

interface RoomSeatsDeps {
  /** Rejects with the service's error, even when the user is already in the room. */
  join(id: string, password?: string): Promise<unknown>;
  leave(id: string): Promise<unknown>;
  /** Called when a seat was taken or released. */
  onChanged(): void;
  clock: Clock;
}

/** The delays between the three attempts to leave. */
const LEAVE_WAITS = [200, 500];

/** The service already has the user in that room. */
const isAlreadyInRoom = (error: unknown): boolean => Object(error).code === 50006;

/**
 * Manages the user's room seats, which the service never releases by itself. A screen takes a seat; the voice
 * connection takes it over and later releases it. Requests are serialised, so a join never overtakes a leave.
 */
export class RoomSeats {
  readonly #deps: RoomSeatsDeps;
  readonly #lane = serialLane();
  /** By room id: the `take` call that got the seat, while it may still release it. */
  readonly #takers = new Map<string, object>();
  /** Rooms for which a leave was sent since the last join. */
  readonly #left = new Set<string>();

  constructor(deps: RoomSeatsDeps) {
    this.#deps = deps;
  }

  /** For screens. Returns a function that releases the seat, if this call took it and voice hasn't taken it over. */
  take(id: string, password?: string): Promise<() => Promise<void>> {
    const taker = {};
    const giveBack = () => this.#lane(() => (this.#takers.get(id) === taker ? this.#leave(id) : undefined));
    return this.#lane(async () => {
      if (await this.#join(id, password)) this.#takers.set(id, taker);
      return () => giveBack().catch(() => {});
    });
  }

  /** For the voice connection: takes over the seat that a screen took, and joins again if it was left since. */
  takeOver(id: string, { alwaysJoin = false } = {}): Promise<void> {
    return this.#lane(async () => {
      if (alwaysJoin || this.#left.has(id)) await this.#join(id);
      this.#takers.delete(id);
    });
  }

  /** Rejects after three failed attempts. */
  leave(id: string): Promise<void> {
    return this.#lane(() => this.#leave(id));
  }

  /** Resolves to whether the seat is new. */
  async #join(id: string, password?: string): Promise<boolean> {
    let isNew = true;
    try {
      await this.#deps.join(id, password);
    } catch (error) {
      if (!isAlreadyInRoom(error)) throw error;
      isNew = false;
    }
    this.#left.delete(id);
    if (isNew) this.#deps.onChanged();
    return isNew;
  }

  async #leave(id: string): Promise<void> {
    const { leave, onChanged, clock } = this.#deps;
    this.#takers.delete(id);
    this.#left.add(id);
    await retry(() => leave(id), { ...withWaits(LEAVE_WAITS), clock });
    onChanged();
  }
}
