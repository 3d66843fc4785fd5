import { useRef, useState } from 'react';

/** Ignores further calls while the action's promise is pending. `const [press, busy] = useBusy(onClick);` */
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
    // The rejection is left unhandled on purpose, so that the window's error handler reports it.
    result.finally(() => {
      running.current = false;
      setBusy(false);
    });
  };
  return [press, busy];
}
