import { getErrorMessage } from '../service/client.ts';
import { toast } from '../service/window/toast-store.ts';

/** Runs a user action, and shows one toast on failure: the error's message, or else `fallback`. */
export async function reportingFailure(fallback: string | undefined, action: () => unknown): Promise<void> {
  try {
    await action();
  } catch (error) {
    toast('error', getErrorMessage(error, fallback));
  }
}
