/**
 * Work that needs the session and must be finished before it ends. The main process calls it in the main window's page,
 * because any window can sign out.
 */
import { withTimeOut } from '../../kit/flow.ts';

type Ending = 'sign-out' | 'quit';
type Task = (how: Ending, limit: number) => Promise<unknown>;

/** Quitting waits less, since the application seems to hang meanwhile. */
const LIMIT_MS = { 'sign-out': 3000, quit: 1000 };

const tasks = new Set<Task>();
let ending = new AbortController();

/** Aborts when the session is about to end; what would need the session for longer must not start then. */
export const untilSessionEnds = (): AbortSignal => ending.signal;

/** A task that fails or hangs doesn't prevent the end. Returns a function that removes the task. */
export function beforeSessionEnds(task: Task): () => void {
  tasks.add(task);
  return () => tasks.delete(task);
}

export const sessionEnd = {
  begin: () => ending.abort(),
  async finish(how: Ending): Promise<void> {
    const limit = LIMIT_MS[how];
    await Promise.allSettled([...tasks].map((task) => withTimeOut(limit, () => task(how, limit))));
  },
  /** The user stays signed in. */
  cancel() {
    ending = new AbortController();
  },
};

declare global {
  var zovoSessionEnd: typeof sessionEnd | undefined;
}
globalThis.zovoSessionEnd = sessionEnd;
