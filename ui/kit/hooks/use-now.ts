import { useEffect, useState } from 'react';

/** The current time, updated at an interval: `const now = useNow(1000);` */
export function useNow(every: number): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    // Catch up on the ticks missed while the page was hidden.
    const shownAt = Date.now();
    setNow((last) => (shownAt - last < every ? last : shownAt));
    const timer = setInterval(() => setNow(Date.now()), every);
    return () => clearInterval(timer);
  }, [every]);
  return now;
}
