import { useRef, useState } from 'react';

/**
 * One press at a time: while the promise that the action returned is open, further presses are ignored.
 * `const [press, busy] = useBusy(onClick);`
 */
export function useBusy<Args extends unknown[]>(
  action: ((...args: Args) => unknown) | undefined,
): [press: (...args: Args) => void, busy: boolean] {
  const running = useRef(false);
  const [busy, setBusy] = useState(false);
  const press = (...args: Args) => {
    if (running.current) return;
    const result = action?.(...args);
    if (!(result instanceof Promise)) return;
    running.current = true;
    setBusy(true);
    // A failure stays unhandled here, so that the window reports what the action didn't catch.
    result.finally(() => {
      running.current = false;
      setBusy(false);
    });
  };
  return [press, busy];
}
