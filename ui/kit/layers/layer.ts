import { type RefObject, type SyntheticEvent, useEffectEvent, useLayoutEffect, useState } from 'react';
import { keepTabInside, moveFocusByArrows } from './focus-keys.ts';

// What lies above the page: dialogs, menus, cards. They form one stack, so that Escape and a press outside reach only
// the uppermost, and Tab stays inside it.

interface Layer {
  panel: HTMLElement;
  /** The element that opened it; a press there is its own business. */
  anchor?: Element;
  takesFocus: boolean;
  arrowKeys: boolean;
  pressEscape(): void;
  pressOutside(event: PointerEvent): void;
}

const layerStack: Layer[] = [];

const focusedLayer = () => layerStack.findLast((layer) => layer.takesFocus);

/** Whether an open layer handles Tab, which it does wherever the focus is. */
export const layerHandlesTab = () => focusedLayer() !== undefined;

function onKeyDown(event: KeyboardEvent): void {
  const top = layerStack.at(-1);
  // While a Chinese word is being composed, the keys belong to the input method.
  if (!top || event.defaultPrevented || event.isComposing) return;
  if (event.key === 'Escape') {
    event.preventDefault();
    top.pressEscape();
  }
  const layer = focusedLayer();
  if (layer && event.key === 'Tab') keepTabInside(layer.panel, event);
  if (layer?.arrowKeys) moveFocusByArrows(layer.panel, event);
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
  /** The arrow keys move the focus through its controls. */
  arrowKeys?: boolean;
}

/**
 * Puts the element on top of the stack for as long as it is mounted, and gives the focus back afterwards.
 * `useLayer(panel, { onEscape: close, onPressOutside: close });`
 */
export function useLayer(panel: RefObject<HTMLElement | null>, rules: LayerRules): void {
  const pressEscape = useEffectEvent(() => rules.onEscape?.());
  const pressOutside = useEffectEvent((event: PointerEvent) => rules.onPressOutside?.(event));
  const { anchor, active = true, takesFocus = true, arrowKeys = false } = rules;
  // Read before a field inside takes the focus by itself.
  const [focusedBefore] = useState(focused);

  useLayoutEffect(() => {
    const element = panel.current;
    if (!element || !active) return;
    const leave = enter({ panel: element, anchor, takesFocus, arrowKeys, pressEscape, pressOutside });
    const now = focused();
    const isInside = element.contains(now.element);
    if (takesFocus && !isInside) element.focus({ preventScroll: true });
    return () => {
      leave();
      const lost = document.activeElement === document.body || element.contains(document.activeElement);
      if (lost) (isInside ? focusedBefore : now).restore();
    };
  }, [panel, anchor, active, takesFocus, arrowKeys, focusedBefore]);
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
