import { useCallback, useState } from 'react';
import { useTimeout } from './use-timeout.ts';

/** A value that clears itself `ms` after it was last set: `const [copied, setCopied] = useFlash<boolean>(2000);` */
export function useFlash<T>(ms: number): [value: T | undefined, show: (value: T) => void] {
  // Wrapped in an object, so that setting the same value again restarts the timer.
  const [shown, setShown] = useState<{ value: T }>();
  useTimeout(() => setShown(undefined), shown && ms, shown);
  return [shown?.value, useCallback((value) => setShown({ value }), [])];
}
