import { withTimeOut } from '../kit/flow.ts';

declare global {
  /** For the desktop process, which ends the sign-in before the page is unloaded. */
  var leaveVoiceAtQuit: (() => Promise<unknown>) | undefined;
}

/** The whole application waits. */
const QUIT_WAIT = 1000;

const tasks = new Set<() => Promise<unknown>>();

/** Adds to what must be told to the service before the application quits. Returns what takes it back. */
export function atQuit(task: () => Promise<unknown>): () => void {
  tasks.add(task);
  globalThis.leaveVoiceAtQuit = () => Promise.allSettled([...tasks].map((run) => withTimeOut(QUIT_WAIT, run)));
  return () => tasks.delete(task);
}
