/** Races are designed, not patched: the few shapes that asynchronous work takes here, each written once. */

/** Time as a value, so that a test can drive it. Both timers return the function that cancels them. */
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
 * Only the latest counts; superseded work asks its ticket.
 * `const turn = turns.next(); const found = await search(text); if (turn.stale) return;`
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

  /** Makes every ticket stale, for a screen that closes or a user that signs out. */
  end(): void {
    this.#latest += 1;
  }
}

/**
 * Who asks while the same question is on its way gets the same answer; the next one afterwards asks anew.
 * `const refresh = singleFlight(() => service.refreshToken());` or, one flight for each key,
 * `const loadGuild = singleFlight((id: string) => service.guild(id));`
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
 * One after another, in the order of the calls; a failure reaches its caller and doesn't stop the next.
 * `const lane = serialLane(); await lane(() => voice.leave()); await lane(() => voice.join(next));`
 */
export function serialLane(): <T>(work: () => Promise<T> | T) => Promise<T> {
  let last: Promise<unknown> = Promise.resolve();
  return (work) => {
    const mine = last.then(work);
    last = mine.catch(() => {});
    return mine;
  };
}

/** Resolves after the given time; rejects with the signal's reason when that comes first. */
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

/** The wait doubles with each failure up to the longest: `backOff(1000, 16_000)` gives 1, 2, 4, 8, 16, 16 ... s. */
export function backOff(first: number, longest: number): (failures: number) => number {
  return (failures) => Math.min(first * 2 ** (failures - 1), longest);
}

export interface RetryOptions {
  /** How often it is tried in all. */
  tries: number;
  /** The pause after that many failures. */
  wait: (failures: number) => number;
  /** False for an error that another try can't heal. */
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
 * Waits so long and no longer; the work learns of the end by its signal.
 * `await withTimeOut(8000, (signal) => fetch(address, { signal }));`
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
      // First our error, so that it wins over the one with which the aborted work ends.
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
 * Waits no longer than the signal allows, also for work that never answers. The work itself goes on: whoever began it
 * undoes it.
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
 * One run at a time: who asks while it runs sets off one more afterwards, however many ask.
 * `const report = oneMore(() => service.report(state.get()));`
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
