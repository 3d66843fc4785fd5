import type { AcceleratorStopResult } from '../../../bridge/payloads.ts';
import { type Clock, sleep } from '../../kit/flow.ts';

/** The delay before each attempt. */
export const STOP_RETRY_DELAYS_MS = [0, 2000, 5000, 10_000];

interface StopOptions {
  clock: Clock;
  onRetry?: (retry: { attempt: number; delayMs: number }) => void;
}

/** Stops the acceleration library, with retries. A failure carries the last error that any attempt returned. */
export async function stopWithRetry(
  stop: () => Promise<AcceleratorStopResult>,
  { clock, onRetry }: StopOptions,
): Promise<AcceleratorStopResult> {
  let error = '停止加速失败';
  for (const [attempt, delayMs] of STOP_RETRY_DELAYS_MS.entries()) {
    if (attempt > 0) {
      onRetry?.({ attempt, delayMs });
      await sleep(delayMs, { clock });
    }
    try {
      const answer = await stop();
      if (answer.ok) return answer;
      error = answer.error || error;
    } catch (failure) {
      error = failure instanceof Error ? failure.message : String(failure);
    }
  }
  return { ok: false, error };
}
