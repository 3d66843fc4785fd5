import { useSyncExternalStore } from 'react';

function onResize(listener: () => void) {
  addEventListener('resize', listener);
  return () => removeEventListener('resize', listener);
}

/** A number derived from the window's size; re-renders only when it changes. `useWindowMeasure(() => innerWidth)` */
export const useWindowMeasure = (measure: () => number): number => useSyncExternalStore(onResize, measure);
