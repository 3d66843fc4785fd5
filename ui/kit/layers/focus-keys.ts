// How Tab and the arrow keys move the focus inside an open layer.

const CONTROLS = 'a[href], button, input, select, textarea, [tabindex], [contenteditable="true"]';
/** Reachable by the arrow keys, although Tab skips them. */
const LIST_ITEMS = '[role^=menuitem], [role=option]';

const controlsOf = (panel: HTMLElement) =>
  [...panel.querySelectorAll<HTMLElement>(CONTROLS)].filter(
    (control) => !control.matches(':disabled, [inert] *') && control.checkVisibility(),
  );

const inSameRadioGroup = (one: Element, other: Element) =>
  [one, other].every((radio) => radio.matches('input[type=radio][name]')) &&
  one.getAttribute('name') === other.getAttribute('name');

/** Focus trap: the browser handles Tab inside the panel; from the last stop or from outside, the focus wraps around. */
export function keepTabInside(panel: HTMLElement, event: KeyboardEvent): void {
  const stops = controlsOf(panel).filter((control) => control.tabIndex >= 0);
  if (event.shiftKey) stops.reverse();
  const now = document.activeElement;
  const direction = event.shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
  const hasNextStop =
    now &&
    now !== panel &&
    panel.contains(now) &&
    stops.some((stop) => now.compareDocumentPosition(stop) & direction && !inSameRadioGroup(now, stop));
  if (hasNextStop) return;
  event.preventDefault();
  stops[0]?.focus();
}

/** Fields and sliders keep the keys that move their caret or their value. */
function usesKey(control: Element, key: string): boolean {
  if (control.matches('textarea, select, [contenteditable="true"], [aria-orientation=vertical]')) return true;
  if (control.matches('input[type=radio], input[type=number]')) return true;
  return control.matches('input:not([type=checkbox])') && key !== 'ArrowUp' && key !== 'ArrowDown';
}

/** The nearest control above or below, so that the focus moves through a grid by column. */
function inNextRow(controls: HTMLElement[], now: Element, step: 1 | -1): HTMLElement | undefined {
  const from = now.getBoundingClientRect();
  let nearest: { control: HTMLElement; distance: number } | undefined;
  for (const control of controls) {
    const to = control.getBoundingClientRect();
    const gap = step > 0 ? to.top - from.bottom : from.top - to.bottom;
    if (gap < -1 || to.height === 0) continue;
    // Vertical distance takes priority over horizontal.
    const distance = Math.round(gap) * 1000 + Math.abs(to.left - from.left);
    if (!nearest || distance < nearest.distance) nearest = { control, distance };
  }
  return nearest?.control;
}

/** Up and down go by rows, left and right by order, Home and End to the ends; all wrap around. */
export function moveFocusByArrows(panel: HTMLElement, event: KeyboardEvent): void {
  const { key } = event;
  const now = document.activeElement;
  if (!/^(Arrow.+|Home|End)$/.test(key) || event.ctrlKey || event.altKey || event.metaKey) return;
  if (now && panel.contains(now) && usesKey(now, key)) return;
  const controls = controlsOf(panel).filter((control) => control.tabIndex >= 0 || control.matches(LIST_ITEMS));
  if (controls.length === 0) return;
  event.preventDefault();

  const step = key === 'ArrowDown' || key === 'ArrowRight' || key === 'Home' ? 1 : -1;
  const index = controls.indexOf(now as HTMLElement);
  if (!now || index < 0 || !key.startsWith('Arrow')) {
    controls.at(step > 0 ? 0 : -1)?.focus();
    return;
  }
  const byRow = key === 'ArrowDown' || key === 'ArrowUp' ? inNextRow(controls, now, step) : undefined;
  (byRow ?? controls.at((index + step) % controls.length))?.focus();
}
