import { useState } from 'react';
import { useTimeout } from './use-timeout.ts';

/** Seconds that count down to 0 while `running`: `const [seconds, setSeconds] = useCountdown();` */
export function useCountdown(from = 0, running = true) {
  const [seconds, setSeconds] = useState(from);
  useTimeout(() => setSeconds(seconds - 1), running && seconds > 0 ? 1000 : undefined, seconds);
  return [seconds, setSeconds] as const;
}
