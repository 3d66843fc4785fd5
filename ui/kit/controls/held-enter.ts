import type { KeyboardEvent } from 'react';

/** An `onKeyDown` for a button or form whose action must not repeat: Enter that is held down is one press. */
export function ignoreHeldEnter(event: KeyboardEvent): void {
  if (event.key === 'Enter' && event.repeat) event.preventDefault();
}
