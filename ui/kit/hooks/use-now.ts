import { useEffect, useState } from 'react';

/** The time, read again and again: `const now = useNow(1000);` */
export function useNow(every: number): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    // A page that returns from hiding has missed its ticks.
    const shownAt = Date.now();
    setNow((last) => (shownAt - last < every ? last : shownAt));
    const timer = setInterval(() => setNow(Date.now()), every);
    return () => clearInterval(timer);
  }, [every]);
  return now;
}
