import { type RefObject, type SyntheticEvent, use, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { keepDoubleClicksInside } from './double-click.ts';
import { keepTabInside, moveFocusByArrows } from './focus-keys.ts';
import { PaneShown } from './opening.tsx';

// The layer stack of dialogs, menus and cards. Escape and outside presses reach only the top layer, and Tab is trapped
// inside it.

interface Opener {
  element: Element | null;
  restore(): void;
}

interface Layer {
  panel: HTMLElement;
  /** The element that opened the layer; a press on it isn't an outside press. */
  anchor?: Element;
  takesFocus: boolean;
  arrowKeys: boolean;
  /** What had the focus when the layer opened. */
  opener: RefObject<Opener | undefined>;
  pressEscape(): void;
  pressOutside(event: PointerEvent): void;
}

const layerStack: Layer[] = [];

const focusedLayer = () => layerStack.findLast((layer) => layer.takesFocus);

/** Whether an open layer handles Tab, which it does wherever the focus is. */
export const layerHandlesTab = () => focusedLayer() !== undefined;

function onKeyDown(event: KeyboardEvent): void {
  const top = layerStack.at(-1);
  // During IME composition the keys belong to the input method.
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
  keepDoubleClicksInside();
  if (layerStack.length === 0) {
    window.addEventListener('keydown', onKeyDown);
    window.addEventListener('pointerdown', onPointerDown, true);
  }
  // In document order, as the layers cover one another: when a kept page shows again, the inner of two dialogs enters
  // first.
  const isBelow = (other: Layer) => other.panel.compareDocumentPosition(layer.panel) & Node.DOCUMENT_POSITION_FOLLOWING;
  layerStack.splice(layerStack.findLastIndex(isBelow) + 1, 0, layer);
  return () => {
    layerStack.splice(layerStack.indexOf(layer), 1);
    if (layerStack.length > 0) return;
    window.removeEventListener('keydown', onKeyDown);
    window.removeEventListener('pointerdown', onPointerDown, true);
  };
}

const isLost = () => document.activeElement === document.body || document.activeElement?.closest('[inert]') != null;

/** Captures the focused element, to restore the focus later; the focus ring returns only if it was visible. */
function focused(): Opener {
  const element = document.activeElement;
  const focusVisible = element?.matches(':focus-visible');
  const layer = layerStack.findLast(({ panel }) => panel.contains(element));
  return {
    element,
    restore() {
      // A question may close the dialog below it as well.
      const isOpen = !layer || layerStack.some(({ panel }) => panel === layer.panel);
      if (!isOpen) return void layer.opener.current?.restore();
      const focus = () => element instanceof HTMLElement && element.focus({ preventScroll: true, focusVisible });
      focus();
      // An `inert` around it may begin or end together with the layer, but only after this.
      queueMicrotask(() => {
        if (isLost()) focus();
        if (isLost()) focusedLayer()?.panel.focus({ preventScroll: true });
      });
    },
  };
}

interface LayerRules {
  onEscape?: () => void;
  onPressOutside?: (event: PointerEvent) => void;
  anchor?: Element;
  /** False during the exit animation, when the layer is still rendered but off the stack. */
  active?: boolean;
  /** False leaves the focus where it is, for a suggestion list shown while typing. */
  takesFocus?: boolean;
  /** The arrow keys move the focus through the layer's controls. */
  arrowKeys?: boolean;
}

/**
 * Puts the element on top of the layer stack while it is mounted, and restores the focus afterwards. `useLayer(panel, {
 * onEscape: close, onPressOutside: close });`
 */
export function useLayer(panel: RefObject<HTMLElement | null>, rules: LayerRules): void {
  const pressEscape = useEffectEvent(() => rules.onEscape?.());
  const pressOutside = useEffectEvent((event: PointerEvent) => rules.onPressOutside?.(event));
  const { anchor, takesFocus = true, arrowKeys = false } = rules;
  const active = use(PaneShown) && (rules.active ?? true);
  // Read during render, before an `autoFocus` field inside takes the focus.
  const [focusedBefore] = useState(focused);
  const opener = useRef<Opener>(undefined);

  useLayoutEffect(() => {
    const element = panel.current;
    if (!element || !active) return;
    const leave = enter({ panel: element, anchor, takesFocus, arrowKeys, opener, pressEscape, pressOutside });
    const now = focused();
    const isInside = element.contains(now.element);
    // Kept for the layers of a page that is hidden and shown again: only their first opening knows the opener.
    opener.current ??= isInside ? focusedBefore : now;
    if (takesFocus && !isInside && focusedLayer()?.panel === element) element.focus({ preventScroll: true });
    return () => {
      leave();
      const lost = document.activeElement === document.body || element.contains(document.activeElement);
      if (lost) opener.current?.restore();
    };
  }, [panel, anchor, active, takesFocus, arrowKeys, focusedBefore]);
}

const stop = (event: SyntheticEvent) => event.stopPropagation();

/**
 * For the root of every layer: React bubbles events through portals, so a click in a menu would also count as a click
 * on the row that opened it.
 */
export const stopBubbling = {
  onClick: stop,
  onDoubleClick: stop,
  onContextMenu: stop,
  onPointerDown: stop,
  onMouseDown: stop,
};
