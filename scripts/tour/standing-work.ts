/** What a page has scheduled for itself, a line for each timer and running animation. */
export type StandingWork = () => string[];

/** Runs before the page's own scripts, and gives it the global `standingWork`. It is sent there as text. */
export function watchStandingWork(): void {
  /** The query cache sets a timer for every entry that it will forget the next day. */
  const HOUR = 3_600_000;
  const timers = new Map<number, TimerHandler>();
  const { setTimeout, setInterval, clearTimeout, requestAnimationFrame, cancelAnimationFrame } = window;
  const frames = new Map<number, FrameRequestCallback>();
  const keep = (id: number, run: TimerHandler, ms = 0) => {
    if (ms < HOUR) timers.set(id, run);
    return id;
  };
  const clear = (id = 0) => {
    timers.delete(id);
    clearTimeout(id);
  };

  const standingWork: StandingWork = () => [
    ...[...timers.values(), ...frames.values()].map((run) => `timer ${String(run).slice(0, 120)}`),
    ...document
      .getAnimations()
      .filter(({ playState, effect }) => playState === 'running' && effect?.getTiming().iterations === Infinity)
      .map((animation) => `animation ${(animation as CSSAnimation).animationName}`),
  ];

  Object.assign(window, {
    standingWork,
    clearTimeout: clear,
    clearInterval: clear,
    setInterval: (run: () => void, ms?: number, ...inputs: []) => keep(setInterval(run, ms, ...inputs), run, ms),
    setTimeout(run: () => void, ms?: number, ...inputs: []) {
      const id = setTimeout(() => {
        timers.delete(id);
        run(...inputs);
      }, ms);
      return keep(id, run, ms);
    },
    requestAnimationFrame(run: FrameRequestCallback) {
      const id = requestAnimationFrame((time) => {
        frames.delete(id);
        run(time);
      });
      frames.set(id, run);
      return id;
    },
    cancelAnimationFrame(id: number) {
      frames.delete(id);
      cancelAnimationFrame(id);
    },
  });
}
