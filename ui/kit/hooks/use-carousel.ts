import { useEffect, useState } from 'react';
import { clamp } from '../clamp.ts';

/**
 * The current slide's index, clamped to the last slide. Advances every `interval` ms; pauses without an interval and in
 * a hidden window. Choosing a slide doesn't restart the timer. `const [index, show] = useCarousel(slides.length,
 * 5000);`
 */
export function useCarousel(count: number, interval: number | undefined) {
  const [chosen, show] = useState(0);
  const index = clamp(chosen, 0, count - 1);
  if (index !== chosen) show(index);
  useEffect(() => {
    if (!interval || count < 2) return;
    const timer = setInterval(() => document.hidden || show((now) => (now + 1) % count), interval);
    return () => clearInterval(timer);
  }, [interval, count]);
  return [index, show] as const;
}
