import { useEffect, useState } from 'react';

/** The current time, updated at an interval, and paused without one: `const now = useNow(1000);` */
export function useNow(every: number | undefined): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    if (every === undefined) return;
    // Catch up on the ticks missed while the page was hidden.
    const shownAt = Date.now();
    setNow((last) => (shownAt - last < every ? last : shownAt));
    const timer = setInterval(() => setNow(Date.now()), every);
    return () => clearInterval(timer);
  }, [every]);
  return now;
}
