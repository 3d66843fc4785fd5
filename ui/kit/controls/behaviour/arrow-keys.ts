import type { KeyboardEvent } from 'react';

/**
 * Moves the focus through a list by the arrow keys, Home and End.
 * `<div role="tablist" onKeyDown={(event) => stepFocus(event, '[role=tab]')}>`
 */
export function stepFocus(event: KeyboardEvent<HTMLElement>, items: string): HTMLElement | undefined {
  const list = [...event.currentTarget.querySelectorAll<HTMLElement>(items)].filter(
    (item) => !item.matches(':disabled'),
  );
  const now = list.indexOf(document.activeElement as HTMLElement);
  const next = {
    ArrowDown: now + 1,
    ArrowRight: now + 1,
    ArrowUp: now < 0 ? -1 : now - 1,
    ArrowLeft: now < 0 ? -1 : now - 1,
    Home: 0,
    End: -1,
  }[event.key];
  if (next === undefined || list.length === 0) return;
  event.preventDefault();
  const item = list.at(next % list.length);
  item?.focus();
  return item;
}
