import { useEffect, useState } from 'react';

/** A message that clears itself after 3 s: `const [error, setError] = useFlash();` */
export function useFlash(): [text: string, say: (text: string) => void] {
  // Wrapped in an object, so that setting the same text again restarts the timer.
  const [said, setSaid] = useState({ text: '' });
  useEffect(() => {
    if (!said.text) return;
    const timer = setTimeout(() => setSaid({ text: '' }), 3000);
    return () => clearTimeout(timer);
  }, [said]);
  return [said.text, (text) => setSaid({ text })];
}
