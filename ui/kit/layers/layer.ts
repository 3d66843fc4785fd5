import { type RefObject, type SyntheticEvent, useEffectEvent, useLayoutEffect, useState } from 'react';

// What lies above the page: dialogs, menus, cards. They form one stack, so that Escape and a press outside reach only
// the uppermost, and Tab stays inside it.

interface Layer {
  panel: HTMLElement;
  /** The element that opened it; a press there is its own business. */
  anchor?: Element;
  pressEscape(): void;
  pressOutside(event: PointerEvent): void;
}

const layerStack: Layer[] = [];

function onKeyDown(event: KeyboardEvent): void {
  const top = layerStack.at(-1);
  // While a Chinese word is being composed, the keys belong to the input method.
  if (!top || event.defaultPrevented || event.isComposing) return;
  if (event.key === 'Escape') {
    event.preventDefault();
    top.pressEscape();
  }
  if (event.key === 'Tab') keepFocusInside(top.panel, event);
}

function onPointerDown(event: PointerEvent): void {
  const target = event.target as Node;
  for (const layer of [...layerStack].reverse()) {
    if (layer.panel.contains(target)) return;
    if (!layer.anchor?.contains(target)) layer.pressOutside(event);
  }
}

function enter(layer: Layer): () => void {
  if (layerStack.length === 0) {
    window.addEventListener('keydown', onKeyDown);
    window.addEventListener('pointerdown', onPointerDown, true);
  }
  layerStack.push(layer);
  return () => {
    layerStack.splice(layerStack.indexOf(layer), 1);
    if (layerStack.length > 0) return;
    window.removeEventListener('keydown', onKeyDown);
    window.removeEventListener('pointerdown', onPointerDown, true);
  };
}

const STOPS = 'a[href], button, input, select, textarea, [tabindex], [contenteditable="true"]';

function keepFocusInside(panel: HTMLElement, event: KeyboardEvent): void {
  const stops = [...panel.querySelectorAll<HTMLElement>(STOPS)].filter(
    (stop) => stop.tabIndex >= 0 && !stop.matches(':disabled, [inert] *') && stop.checkVisibility(),
  );
  const [first, last] = event.shiftKey ? [stops.at(-1), stops[0]] : [stops[0], stops.at(-1)];
  const now = document.activeElement;
  if (now !== last && now !== panel && panel.contains(now)) return;
  event.preventDefault();
  first?.focus();
}

/** What has the focus, and the way to give it back: with a ring only where there was one. */
function focused() {
  const element = document.activeElement;
  const focusVisible = element?.matches(':focus-visible');
  return {
    element,
    restore() {
      if (element instanceof HTMLElement && element.isConnected) element.focus({ preventScroll: true, focusVisible });
    },
  };
}

export interface LayerRules {
  onEscape?: () => void;
  onPressOutside?: (event: PointerEvent) => void;
  anchor?: Element;
  /** False while it leaves, still drawn but no longer there. */
  active?: boolean;
  /** False leaves the focus where it is, for a list that helps somebody who types. */
  takesFocus?: boolean;
}

/**
 * Puts the element on top of the stack for as long as it is mounted, and gives the focus back afterwards.
 * `useLayer(panel, { onEscape: close, onPressOutside: close });`
 */
export function useLayer(panel: RefObject<HTMLElement | null>, rules: LayerRules): void {
  const pressEscape = useEffectEvent(() => rules.onEscape?.());
  const pressOutside = useEffectEvent((event: PointerEvent) => rules.onPressOutside?.(event));
  const { anchor, active = true, takesFocus = true } = rules;
  // Read before a field inside takes the focus by itself.
  const [focusedBefore] = useState(focused);

  useLayoutEffect(() => {
    const element = panel.current;
    if (!element || !active) return;
    const leave = enter({ panel: element, anchor, pressEscape, pressOutside });
    const now = focused();
    const isInside = element.contains(now.element);
    if (takesFocus && !isInside) element.focus({ preventScroll: true });
    return () => {
      leave();
      const lost = document.activeElement === document.body || element.contains(document.activeElement);
      if (lost) (isInside ? focusedBefore : now).restore();
    };
  }, [panel, anchor, active, takesFocus, focusedBefore]);
}

const stop = (event: SyntheticEvent) => event.stopPropagation();

/**
 * For the root of every layer: React hands its events on to the part that opened it, where a click in a menu would
 * count as a click on the row below.
 */
export const stopBubbling = {
  onClick: stop,
  onDoubleClick: stop,
  onContextMenu: stop,
  onPointerDown: stop,
  onMouseDown: stop,
};
