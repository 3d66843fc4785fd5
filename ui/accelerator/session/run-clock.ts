/** The two timers of a run: the elapsed time, and the countdown of the paid time. */
import type { Clock } from '../../kit/flow.ts';
import { createStore } from '../../kit/store.ts';

const LAST_MINUTE_S = 60;

export type RunClock = ReturnType<typeof createRunClock>;

export function createRunClock(clock: Clock, on: { lastMinute(): void; exhausted(): void }) {
  const elapsed = createStore(0);
  const remaining = createStore(0);
  let countdown: { seconds: number; syncedAt: number } | undefined;
  let warned = false;
  let stopTicking: (() => void) | undefined;
  const secondsSince = (time: number) => Math.floor((clock.now() - time) / 1000);

  function countDown(): void {
    if (!countdown) return;
    const left = countdown.seconds - secondsSince(countdown.syncedAt);
    remaining.set(Math.max(0, left));
    if (left <= 0) {
      countdown = undefined;
      on.exhausted();
    } else if (left <= LAST_MINUTE_S && !warned) {
      warned = true;
      on.lastMinute();
    }
  }

  return {
    elapsed,
    /** Seconds; below 0 means unlimited. */
    remaining,

    /** Syncs to the service's value. A run whose time is unlimited, or was 0 from the start, has no countdown. */
    sync(seconds: number): void {
      const counts = seconds > 0 || (seconds === 0 && countdown);
      countdown = counts ? { seconds, syncedAt: clock.now() } : undefined;
      if (seconds > LAST_MINUTE_S) warned = false;
      remaining.set(seconds);
    },

    reset(): void {
      countdown = undefined;
      warned = false;
      elapsed.set(0);
    },

    /** Sets the start time of a restored run; an invalid time counts as now. */
    continueFrom: (startedAt: number) => elapsed.set(Math.max(0, secondsSince(startedAt)) || 0),

    setTicking(ticking: boolean): void {
      if (!ticking) {
        stopTicking?.();
        stopTicking = undefined;
      } else if (!stopTicking) {
        const origin = clock.now() - elapsed.get() * 1000;
        stopTicking = clock.every(1000, () => {
          // Rounded: a timer that fires a millisecond early would show one second twice and skip the next.
          elapsed.set(Math.round((clock.now() - origin) / 1000));
          countDown();
        });
      }
    },
  };
}
