import type { Clock } from './flow.ts';

/** A clock for tests: `const clock = fakeClock(); …; await clock.pass(3000);` */
export interface FakeClock extends Clock {
  /** Advances the time: due timers run in order, and promises settle between them. */
  pass(ms: number): Promise<void>;
  /** The number of pending timers: 0 after everything was released. */
  readonly waiting: number;
}

export function fakeClock(start = 0): FakeClock {
  let now = start;
  let timers: { at: number; run: () => void }[] = [];

  const settle = () => new Promise<void>((resolve) => setTimeout(resolve));

  const after = (ms: number, run: () => void) => {
    const timer = { at: now + Math.max(0, ms), run };
    timers.push(timer);
    return () => {
      timers = timers.filter((other) => other !== timer);
    };
  };

  return {
    now: () => now,
    after,
    every(ms, run) {
      const beat = () => {
        cancel = after(ms, beat);
        run();
      };
      let cancel = after(ms, beat);
      return () => cancel();
    },
    async pass(ms) {
      const end = now + ms;
      await settle();
      for (;;) {
        const due = timers.filter((timer) => timer.at <= end).sort((a, b) => a.at - b.at)[0];
        if (!due) break;
        timers = timers.filter((timer) => timer !== due);
        now = due.at;
        due.run();
        await settle();
      }
      now = end;
    },
    get waiting() {
      return timers.length;
    },
  };
}
