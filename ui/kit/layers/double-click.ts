// The second click of a double click whose first click closed a layer must not reach what the layer had covered.

/** The child of `body` that was pressed last: the page, or the outermost element of a layer. */
let pressed: Element | undefined;
/** The same for the first press of a double click. */
let origin: Element | undefined;

/** Read before the press, which may itself close the layer, is handled. */
function onPointerDown({ target }: PointerEvent): void {
  pressed = [...document.body.children].find((part) => part.contains(target as Node));
}

function onMouse(event: MouseEvent): void {
  if (event.detail <= 1) {
    if (event.type === 'mousedown') origin = pressed;
  } else if (origin && (!origin.isConnected || origin.matches('[inert]'))) {
    event.preventDefault();
    event.stopImmediatePropagation();
  }
}

/** Called for every layer. The listeners are added once, and stay: they are needed after the layer has closed. */
export function keepDoubleClicksInside(): void {
  window.addEventListener('pointerdown', onPointerDown, true);
  for (const type of ['mousedown', 'mouseup', 'click', 'dblclick'] as const) {
    window.addEventListener(type, onMouse, true);
  }
}
