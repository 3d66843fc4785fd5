/** Request helpers for a guild's dialogs and settings. Controls are disabled meanwhile, so every wait has a timeout. */
import type { QueryKey } from '@tanstack/react-query';
import { withTimeOut } from '../kit/flow.ts';
import { type ApiEnvelope, answerOf, getErrorMessage, type Result } from '../service/client.ts';
import { queryClient } from '../service/query-client.ts';
import { toast } from '../service/window/toast-store.ts';

export const TIME_OUT_MS = 15_000;

export const send = <D>(call: (signal: AbortSignal) => Promise<Result<ApiEnvelope<D>>>): Promise<D> =>
  withTimeOut(TIME_OUT_MS, (signal) => answerOf(call(signal)));

/** Refetches the queries; resolves when they have loaded, failed or timed out. */
export async function refresh(...keys: QueryKey[]): Promise<void> {
  const all = () => Promise.all(keys.map((queryKey) => queryClient.invalidateQueries({ queryKey })));
  await withTimeOut(TIME_OUT_MS, all).catch(() => {});
}

/** Shows a toast with the outcome of the work, and returns whether it succeeded. */
export async function withToast(
  texts: { done: string; failed: string },
  work: () => Promise<unknown>,
): Promise<boolean> {
  try {
    await work();
  } catch (error) {
    toast('error', getErrorMessage(error, texts.failed));
    return false;
  }
  toast('success', texts.done);
  return true;
}

/** Waits for all, also when one fails early, and then throws the first failure. */
export async function allOf(requests: Promise<unknown>[]): Promise<void> {
  for (const outcome of await Promise.allSettled(requests)) {
    if (outcome.status === 'rejected') throw outcome.reason;
  }
}
