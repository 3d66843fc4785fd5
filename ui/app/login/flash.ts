import { useEffect, useState } from 'react';

/** A text that goes by itself after 3 s: `const [error, setError] = useFlash();` */
export function useFlash(): [text: string, say: (text: string) => void] {
  // A record for each saying: the same text again lasts another 3 s.
  const [said, setSaid] = useState({ text: '' });
  useEffect(() => {
    if (!said.text) return;
    const timer = setTimeout(() => setSaid({ text: '' }), 3000);
    return () => clearTimeout(timer);
  }, [said]);
  return [said.text, (text) => setSaid({ text })];
}
