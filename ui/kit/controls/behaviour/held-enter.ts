import type { KeyboardEvent } from 'react';

/** An `onKeyDown` that ignores the key repeat of a held Enter, for actions that must not run twice. */
export function ignoreHeldEnter(event: KeyboardEvent): void {
  if (event.key === 'Enter' && event.repeat) event.preventDefault();
}
