// The second click of a double click whose first click closed a layer must not reach what the layer had covered. Only
// that one: a third click is meant for what now shows.

interface Press {
  /** The pressed child of `body`, which is the page or the outermost element of a layer, or a toast. */
  layer: Element | null;
  x: number;
  y: number;
  time: number;
}

let last: Press | undefined;
let previous: Press | undefined;
/** Whether the pointer is still where it was pressed last. */
let resting = false;
/** Whether the mouse events of the current click are held back. */
let held = false;

const hasClosed = (layer?: Element | null) =>
  Boolean(layer && (!layer.isConnected || layer.matches('[inert], [hidden]')));

/** Runs before the press is handled, which may itself close its layer. */
function onPointerDown(event: PointerEvent): void {
  const layer = event.target instanceof Element ? event.target.closest('[data-toast], body > *') : null;
  previous = last;
  last = { layer, x: event.clientX, y: event.clientY, time: event.timeStamp };
  // Pointer events carry no click count.
  const isDoubleClick = resting && previous && last.time - previous.time < 500;
  if (isDoubleClick && hasClosed(previous?.layer)) event.stopImmediatePropagation();
  resting = true;
  window.addEventListener('pointermove', onPointerMove, true);
}

function onPointerMove({ clientX, clientY }: PointerEvent): void {
  if (last && Math.max(Math.abs(clientX - last.x), Math.abs(clientY - last.y)) <= 2) return;
  resting = false;
  window.removeEventListener('pointermove', onPointerMove, true);
}

function onMouse(event: MouseEvent): void {
  if (event.type === 'mousedown') held = event.detail > 1 && hasClosed(previous?.layer);
  // A click by keyboard has the count 0.
  if (!held || event.detail === 0) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** Called for every layer and toast. The listeners are added once, and stay: they are needed after it has closed. */
export function keepDoubleClicksInside(): void {
  window.addEventListener('pointerdown', onPointerDown, true);
  for (const type of ['mousedown', 'mouseup', 'click', 'dblclick'] as const) {
    window.addEventListener(type, onMouse, true);
  }
}
