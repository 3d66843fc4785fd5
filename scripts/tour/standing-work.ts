/** A page's scheduled work: every interval and endless animation, and each kind of pending time-out. */
export type StandingWork = () => string[];

/** Runs before the page's own scripts and gives it the global `standingWork`. It is sent there as text. */
export function watchStandingWork(): void {
  /** The query cache's time-outs, each of which fires once to forget an entry. */
  const FORGETS = /optionalRemove/;
  const { setTimeout, setInterval, clearTimeout, requestAnimationFrame, cancelAnimationFrame } = window;
  const intervals = new Map<number, string>();
  const timeOuts = new Map<number, string>();
  const frames = new Map<number, string>();
  const describe = (run: unknown) => String(run).slice(0, 120);
  const clear = (id = 0) => {
    intervals.delete(id);
    timeOuts.delete(id);
    clearTimeout(id);
  };

  const standingWork: StandingWork = () => [
    ...intervals.values(),
    ...new Set([...timeOuts.values(), ...frames.values()]),
    ...document
      .getAnimations()
      .filter(({ playState, effect }) => playState === 'running' && effect?.getTiming().iterations === Infinity)
      .map((animation) => `animation ${(animation as CSSAnimation).animationName}`),
  ];

  Object.assign(window, {
    standingWork,
    clearTimeout: clear,
    clearInterval: clear,
    setInterval(run: () => void, ms?: number, ...inputs: []) {
      const id = setInterval(run, ms, ...inputs);
      intervals.set(id, `every ${ms} ms ${describe(run)}`);
      return id;
    },
    setTimeout(run: () => void, ms?: number, ...inputs: []) {
      const id = setTimeout(() => {
        timeOuts.delete(id);
        run(...inputs);
      }, ms);
      const source = describe(run);
      if (!FORGETS.test(source)) timeOuts.set(id, `time-out ${source}`);
      return id;
    },
    requestAnimationFrame(run: FrameRequestCallback) {
      const id = requestAnimationFrame((time) => {
        frames.delete(id);
        run(time);
      });
      frames.set(id, `frame ${describe(run)}`);
      return id;
    },
    cancelAnimationFrame(id: number) {
      frames.delete(id);
      cancelAnimationFrame(id);
    },
  });
}
