import { useState } from 'react';
import { useTimeout } from '../../hooks/use-timeout.ts';

const SETTLE_MS = 1000;

/**
 * False while a button is busy, and for a second after that or after its `meaning` changed: a further press of an
 * impatient user was meant for what the button did before. For actions that spend money or can't be undone. `<Button
 * busy={!useSettled(running)}>`
 */
export function useSettled(busy: boolean, meaning?: string): boolean {
  const [last, setLast] = useState({ settled: !busy, meaning });
  if (last.meaning !== meaning || (last.settled && busy)) setLast({ settled: false, meaning });
  useTimeout(() => setLast({ settled: true, meaning }), busy || last.settled ? undefined : SETTLE_MS, meaning);
  return last.settled;
}
