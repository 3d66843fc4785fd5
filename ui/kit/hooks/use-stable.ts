import { useCallback, useLayoutEffect, useRef } from 'react';

/**
 * One function for all drawings, which does what that of the latest one does: for rows that are drawn again only when
 * their own data has changed. `const open = useStable((id: string) => onOpen(id));`
 */
export function useStable<Args extends unknown[], Result>(act: (...args: Args) => Result): (...args: Args) => Result {
  const latest = useRef(act);
  useLayoutEffect(() => {
    latest.current = act;
  });
  return useCallback((...args) => latest.current(...args), []);
}
