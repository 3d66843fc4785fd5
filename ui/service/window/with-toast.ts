import { getErrorMessage } from '../client.ts';
import { toast } from './toast-store.ts';

/**
 * Runs a user action and returns whether it succeeded. A failure shows one toast with the error's message, or else
 * `failed`; a success shows `done`, if given.
 */
export async function withToast(texts: { done?: string; failed?: string }, work: () => unknown): Promise<boolean> {
  try {
    await work();
  } catch (error) {
    toast('error', getErrorMessage(error, texts.failed));
    return false;
  }
  if (texts.done) toast('success', texts.done);
  return true;
}
