import { withTimeOut } from '../kit/flow.ts';

declare global {
  /** Called by the main process, which signs out before the page unloads. */
  var leaveVoiceAtQuit: (() => Promise<unknown>) | undefined;
}

/** Kept short, since it delays quitting. */
const QUIT_WAIT = 1000;

const tasks = new Set<() => Promise<unknown>>();

/** Registers a task that must reach the service before the application quits. Returns a function that removes it. */
export function atQuit(task: () => Promise<unknown>): () => void {
  tasks.add(task);
  globalThis.leaveVoiceAtQuit = () => Promise.allSettled([...tasks].map((run) => withTimeOut(QUIT_WAIT, run)));
  return () => tasks.delete(task);
}
