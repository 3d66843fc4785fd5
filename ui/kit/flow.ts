/** Primitives for asynchronous work: stale-response guards, single flight, queues, retry, timeouts and throttling. */

/** An injectable clock, so that tests can control time. Both timers return a function that cancels them. */
export interface Clock {
  now(): number;
  after(ms: number, run: () => void): () => void;
  every(ms: number, run: () => void): () => void;
}

export const systemClock: Clock = {
  now: () => Date.now(),
  after(ms, run) {
    const timer = setTimeout(run, ms);
    return () => clearTimeout(timer);
  },
  every(ms, run) {
    const timer = setInterval(run, ms);
    return () => clearInterval(timer);
  },
};

export interface Turn {
  readonly stale: boolean;
}

/**
 * Guards against stale responses: only the latest turn is current. `const turn = turns.next(); const found = await
 * search(text); if (turn.stale) return;`
 */
export class Turns {
  #latest = 0;

  next(): Turn {
    this.#latest += 1;
    const mine = this.#latest;
    const isStale = () => mine !== this.#latest;
    return {
      get stale() {
        return isStale();
      },
    };
  }

  /** Makes every turn stale, for example on unmount or sign-out. */
  end(): void {
    this.#latest += 1;
  }
}

/**
 * Concurrent calls share one pending promise; results aren't cached. `const refresh = singleFlight(() =>
 * service.refreshToken());` or, per key, `const loadGuild = singleFlight((id: string) => service.guild(id));`
 */
export function singleFlight<T, K = void>(ask: (key: K) => Promise<T>): (key: K) => Promise<T> {
  const flights = new Map<K, Promise<T>>();
  return (key) => {
    const known = flights.get(key);
    if (known) return known;
    const flight = (async () => ask(key))().finally(() => flights.delete(key));
    flights.set(key, flight);
    return flight;
  };
}

/**
 * A queue that runs tasks one at a time, in call order; a failure rejects only its own call. `const lane =
 * serialLane(); await lane(() => voice.leave()); await lane(() => voice.join(next));`
 */
export function serialLane(): <T>(work: () => Promise<T> | T) => Promise<T> {
  let last: Promise<unknown> = Promise.resolve();
  return (work) => {
    const mine = last.then(work);
    last = mine.catch(() => {});
    return mine;
  };
}

/** Resolves after `ms`; rejects with the signal's reason if it aborts first. */
export function sleep(ms: number, { signal, clock = systemClock }: { signal?: AbortSignal; clock?: Clock } = {}) {
  return new Promise<void>((resolve, reject) => {
    if (signal?.aborted) return reject(signal.reason);
    const giveUp = () => {
      cancel();
      reject(signal?.reason);
    };
    const cancel = clock.after(ms, () => {
      signal?.removeEventListener('abort', giveUp);
      resolve();
    });
    signal?.addEventListener('abort', giveUp, { once: true });
  });
}

/** Exponential backoff with a cap: `backOff(1000, 16_000)` gives 1, 2, 4, 8, 16, 16 ... s. */
export function backOff(first: number, longest: number): (failures: number) => number {
  return (failures) => Math.min(first * 2 ** (failures - 1), longest);
}

interface RetryOptions {
  /** The maximum number of attempts. */
  tries: number;
  /** The delay after that many failures. */
  wait: (failures: number) => number;
  /** Returns false for an error that must not be retried. */
  worthIt?: (error: unknown) => boolean;
  signal?: AbortSignal;
  clock?: Clock;
}

/** `await retry(() => im.login(), { tries: Infinity, wait: backOff(1000, 16_000), signal });` */
export async function retry<T>(work: () => Promise<T>, options: RetryOptions): Promise<T> {
  const { tries, wait, worthIt = () => true, signal, clock } = options;
  for (let failures = 1; ; failures += 1) {
    signal?.throwIfAborted();
    try {
      return await work();
    } catch (error) {
      if (failures >= tries || !worthIt(error)) throw error;
      await sleep(wait(failures), { signal, clock });
    }
  }
}

/** Fixed pauses between the tries: `retry(leave, withWaits([200, 400]))` tries three times. */
export const withWaits = (waits: readonly number[]): Pick<RetryOptions, 'tries' | 'wait'> => ({
  tries: waits.length + 1,
  wait: (failures) => waits[failures - 1] ?? 0,
});

export class TimeOutError extends Error {
  override name = 'TimeOutError';
}

/**
 * Rejects after `ms`, and aborts the signal passed to the work. `await withTimeOut(8000, (signal) => fetch(address, {
 * signal }));`
 */
export async function withTimeOut<T>(
  ms: number,
  work: (signal: AbortSignal) => Promise<T>,
  clock: Clock = systemClock,
): Promise<T> {
  const end = new AbortController();
  let cancel = () => {};
  const tooLate = new Promise<never>((_, reject) => {
    cancel = clock.after(ms, () => {
      const error = new TimeOutError(`No answer within ${ms} ms`);
      // Reject first, so that the timeout error wins over the aborted work's own error.
      reject(error);
      end.abort(error);
    });
  });
  try {
    return await Promise.race([work(end.signal), tooLate]);
  } finally {
    cancel();
  }
}

/**
 * Rejects when the signal aborts, even if the work never settles. The work isn't cancelled: the caller must clean it
 * up.
 */
export function unlessAborted<T>(work: Promise<T>, signal: AbortSignal): Promise<T> {
  return new Promise((resolve, reject) => {
    const giveUp = () => reject(signal.reason);
    if (signal.aborted) giveUp();
    signal.addEventListener('abort', giveUp, { once: true });
    work.then(resolve, reject).finally(() => signal.removeEventListener('abort', giveUp));
  });
}

/**
 * Runs one at a time; any number of calls during a run cause exactly one more run afterwards. `const report =
 * oneMore(() => service.report(state.get()));`
 */
export function oneMore(work: () => Promise<unknown>): () => Promise<void> {
  let running: Promise<void> | undefined;
  let asked = false;
  const run = async () => {
    do {
      asked = false;
      await work();
    } while (asked);
  };
  return () => {
    asked = true;
    running ??= run().finally(() => {
      running = undefined;
    });
    return running;
  };
}

/**
 * Runs at once, and then at most once in `ms` however often it is called; the last call is never lost.
 * `const redraw = throttle(16, draw); owned.add(redraw.cancel);`
 */
export function throttle(ms: number, run: () => void, clock: Clock = systemClock): (() => void) & { cancel(): void } {
  let cancelPause: (() => void) | undefined;
  let asked = false;
  const call = () => {
    asked = cancelPause !== undefined;
    if (asked) return;
    cancelPause = clock.after(ms, () => {
      cancelPause = undefined;
      if (asked) call();
    });
    run();
  };
  const cancel = () => {
    cancelPause?.();
    cancelPause = undefined;
  };
  return Object.assign(call, { cancel });
}

/** Waits for all, also when one fails early, and then throws the first failure. */
export async function allOf(requests: Promise<unknown>[]): Promise<void> {
  for (const outcome of await Promise.allSettled(requests)) {
    if (outcome.status === 'rejected') throw outcome.reason;
  }
}
