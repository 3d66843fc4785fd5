import { getErrorMessage } from '../service/client.ts';
import { toast } from '../service/window/toast-store.ts';

/** Runs an action of the user's; a failure becomes one toast, with `fallback` where it has no message of its own. */
export async function reportingFailure(fallback: string | undefined, action: () => unknown): Promise<void> {
  try {
    await action();
  } catch (error) {
    toast('error', getErrorMessage(error, fallback));
  }
}
