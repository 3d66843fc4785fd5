/** A per-window cache of avatar frames, fetched in batches. */
import { useCallback, useSyncExternalStore } from 'react';
import { type Clock, systemClock } from '../../kit/flow.ts';
import { positiveId } from '../../kit/positive-id.ts';
import { recordsOf } from '../../kit/record.ts';
import { getApiUsersAvatarFrames } from '../operations/users.ts';
import { cdnUrl } from '../pictures/cdn-url.ts';

export interface AvatarFrame {
  user_id: number;
  image_url: string;
}

/**
 * Callers may pass ids in any of these forms; `positiveId` turns them into the numbers used as
 * keys.
 */
type UserId = string | number | null | undefined;
type Load = (userIds: number[]) => Promise<readonly AvatarFrame[]>;

const BATCH = 100;
const FRESH = 300_000;
const FRESH_AFTER_FAILURE = 30_000;

/**
 * An id moves through the collections in order: `subscribe` or `invalidate` puts it in `#waiting`,
 * a single timer sends the waiting ids and moves them to `#asked`, and the answer stores a frame
 * in `#frames` and tells the listeners in `#shown`. When the frame expires, a shown user goes
 * round again and any other is dropped.
 */
export class AvatarFrameCache {
  readonly #load: Load;
  readonly #clock: Clock;
  /** The URL is empty for a user without a frame. */
  readonly #frames = new Map<number, { url: string }>();
  /**
   * While this is not empty, a timer to send it is pending.
   */
  readonly #waiting = new Set<number>();
  /** Pending requests by user id; false marks a response as stale. */
  readonly #asked = new Map<number, boolean>();
  /**
   * A user's entry goes with the last listener, so having one means the user is visible.
   */
  readonly #shown = new Map<number, Set<() => void>>();

  constructor(load: Load, clock: Clock = systemClock) {
    this.#load = load;
    this.#clock = clock;
  }

  /** The URL of the user's frame, or an empty string. */
  get(userId: UserId): string {
    // 0 is never a key, since the other methods turn away invalid ids, so such an id gives an
    // empty string.
    return this.#frames.get(positiveId(userId) ?? 0)?.url ?? '';
  }

  subscribe(userId: UserId, listener: () => void): () => void {
    const id = positiveId(userId);
    if (!id) return () => {};
    const listeners = this.#shown.get(id) ?? new Set();
    this.#shown.set(id, listeners.add(listener));
    // A frame kept from an earlier subscriber is used until it expires, without a new request.
    if (!this.#frames.has(id)) this.#ask(id);
    return () => {
      listeners.delete(listener);
      if (listeners.size === 0) this.#shown.delete(id);
    };
  }

  /** Call after the user has equipped or removed a frame. */
  invalidate(userId: UserId): void {
    const id = positiveId(userId);
    if (!id) return;
    this.#frames.delete(id);
    // The pending answer may predate the change. Marking it makes `#loadBatch` discard it and ask
    // again if the user is shown; the `#ask` below does nothing meanwhile.
    if (this.#asked.has(id)) this.#asked.set(id, false);
    this.#ask(id);
    this.#tell(id);
  }

  #ask(id: number): void {
    if (this.#asked.has(id)) return;
    // Only the first waiting id starts the timer. The zero delay lets all avatars that subscribe
    // in the same pass join one request.
    if (this.#waiting.size === 0) this.#clock.after(0, () => this.#send());
    this.#waiting.add(id);
  }

  #send(): void {
    const ids = [...this.#waiting];
    this.#waiting.clear();
    // With 250 ids this starts three loads, of 100, 100 and 50, which run side by side and fail
    // separately.
    for (let from = 0; from < ids.length; from += BATCH) void this.#loadBatch(ids.slice(from, from + BATCH));
  }

  async #loadBatch(ids: number[]): Promise<void> {
    // Must come before the first await, so that an id asked for during the load is not requested
    // twice.
    for (const id of ids) this.#asked.set(id, true);
    const urls = new Map<number | undefined, string>();
    let fresh = FRESH;
    try {
      for (const { user_id, image_url } of await this.#load(ids)) urls.set(positiveId(user_id), cdnUrl(image_url));
    } catch (error) {
      console.error('[头像框] 批量加载用户头像框失败', ids, error);
      // `urls` is still empty when the load rejects, so the whole batch gets empty URLs, which
      // expire after 30 s instead of 5 minutes.
      fresh = FRESH_AFTER_FAILURE;
    }
    // Users missing from the answer are stored with an empty URL, so they are not asked for again
    // until it expires. Each load makes new objects, which the expiry check below relies on.
    const loaded = ids.map((id) => [id, { url: urls.get(id) ?? '' }] as const);
    for (const [id, frame] of loaded) {
      const counts = this.#asked.get(id);
      // Has to precede `#ask`, which ignores ids that are still pending.
      this.#asked.delete(id);
      if (counts) this.#frames.set(id, frame);
      else if (this.#shown.has(id)) this.#ask(id);
      this.#tell(id);
    }
    this.#clock.after(fresh, () => {
      for (const [id, frame] of loaded) {
        // Compares the object, not the URL, so a timer acts only on the frame it was started for.
        // If a frame loaded at 0 min is invalidated and reloaded at 4 min, the timer at 5 min
        // skips it and the new one expires it at 9 min.
        if (this.#frames.get(id) !== frame) continue;
        // A visible user keeps the old frame until the response arrives.
        if (this.#shown.has(id)) this.#ask(id);
        else this.#frames.delete(id);
      }
    });
  }

  #tell(id: number): void {
    for (const listener of this.#shown.get(id) ?? []) listener();
  }
}

/**
 * Shared by all components, so many avatars of one user cost a single request.
 */
const avatarFrames = new AvatarFrameCache(async (user_ids) =>
  recordsOf((await getApiUsersAvatarFrames({ query: { user_ids } })).data.data),
);

export const invalidateUserAvatarFrame = (userId: UserId) => avatarFrames.invalidate(userId);

/** The URL of the user's frame; empty without one, and while loading. */
export function useUserAvatarFrame(userId: UserId): string {
  // React subscribes again whenever this function changes, so it is kept until the user id does.
  const subscribe = useCallback((listener: () => void) => avatarFrames.subscribe(userId, listener), [userId]);
  // The snapshot is a string, so a notification that leaves the URL the same causes no new render.
  return useSyncExternalStore(subscribe, () => avatarFrames.get(userId));
}
