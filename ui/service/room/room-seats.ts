import { type Clock, retry, serialLane, withWaits } from '../../kit/flow.ts';

interface RoomSeatsDeps {
  /** Fails as the service does, also for somebody who is in the room already. */
  join(id: string, password?: string): Promise<unknown>;
  leave(id: string): Promise<unknown>;
  /** A seat was taken or given back. */
  onChanged(): void;
  clock: Clock;
}

/** The pauses between the three tries of a leave. */
const LEAVE_WAITS = [200, 500];

/** The service counts the user in that room already. */
const isAlreadyInRoom = (error: unknown): boolean => Object(error).code === 50006;

/**
 * The one owner of the user's seats in rooms, which the service never frees by itself. A screen takes a seat, the voice
 * connection takes it over and leaves it. All requests go out one after another, so a join never overtakes a leave.
 */
export class RoomSeats {
  readonly #deps: RoomSeatsDeps;
  readonly #lane = serialLane();
  /** By room: the `take` that got the seat, as long as that may give it back. */
  readonly #takers = new Map<string, object>();
  /** Rooms for which a leave was sent since the last join. */
  readonly #left = new Set<string>();

  constructor(deps: RoomSeatsDeps) {
    this.#deps = deps;
  }

  /** For a screen. Returns what gives back a seat that this call took and the voice connection hasn't taken over. */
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

  /** Fails after three tries. */
  leave(id: string): Promise<void> {
    return this.#lane(() => this.#leave(id));
  }

  /** Answers whether the seat is a new one. */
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
