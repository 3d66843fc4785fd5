import { type Key, useEffect, useLayoutEffect, useRef, useState } from 'react';

/**
 * Keeps removed items, with their last value, for the duration of their exit animation. `useLeaving(toasts, 150).map(({
 * item, leaving }) => <Toast key={item.id} {...item} leaving={leaving} />)`
 */
export function useLeaving<T extends { id: Key }>(items: readonly T[], ms: number): { item: T; leaving: boolean }[] {
  const last = useRef<readonly T[]>([]);
  const [, redraw] = useState({});
  const present = new Set(items.map(({ id }) => id));
  const drawn = [...items];
  for (const [index, item] of last.current.entries()) {
    if (present.has(item.id)) continue;
    // Reinsert the item after its previous neighbour.
    const before = last.current[index - 1]?.id;
    drawn.splice(drawn.findIndex(({ id }) => id === before) + 1, 0, item);
  }
  const gone = drawn
    .filter((item) => !present.has(item.id))
    .map((item) => item.id)
    .join();

  useLayoutEffect(() => {
    last.current = drawn;
  });
  useEffect(() => {
    if (!gone) return;
    const timer = setTimeout(() => {
      const ids = gone.split(',');
      last.current = last.current.filter((item) => !ids.includes(String(item.id)));
      redraw({});
    }, ms);
    return () => clearTimeout(timer);
  }, [gone, ms]);

  return drawn.map((item) => ({ item, leaving: !present.has(item.id) }));
}
