import { useEffect } from 'react';
import { useStable } from './use-stable.ts';

/**
 * Calls `run` once after `ms`, unless the component unmounts first. No timer runs while `ms` is undefined, and a change
 * of `restartOn` starts it again. `useTimeout(close, leaving ? 150 : undefined);`
 */
export function useTimeout(run: () => void, ms: number | undefined, restartOn?: unknown): void {
  const runLatest = useStable(run);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `restartOn` exists only to restart the timer.
  useEffect(() => {
    if (ms === undefined) return;
    const timer = setTimeout(runLatest, ms);
    return () => clearTimeout(timer);
  }, [runLatest, ms, restartOn]);
}
