import { type RefObject, useLayoutEffect } from 'react';
import { disposables } from '../disposables.ts';
import { type Anchor, type Placement, place } from './place.ts';

/** Positions a fixed element, and repositions it when it, its anchor or the window changes. */
export function usePlace(
  element: RefObject<HTMLElement | null>,
  anchor: Element | Anchor,
  { side, align, gap, slide }: Placement,
): void {
  useLayoutEffect(() => {
    const panel = element.current;
    if (!panel) return;
    const put = () => {
      const beside = anchor instanceof Element ? anchor.getBoundingClientRect() : anchor;
      // Offset sizes aren't affected by the scale transform of the entry animation.
      const size = { width: panel.offsetWidth, height: panel.offsetHeight };
      const view = { width: window.innerWidth, height: window.innerHeight };
      const { x, y } = place(beside, size, view, { side, align, gap, slide });
      panel.style.left = `${Math.round(x)}px`;
      panel.style.top = `${Math.round(y)}px`;
    };
    put();
    const owned = disposables();
    const sizes = new ResizeObserver(put);
    sizes.observe(panel);
    owned.add(() => sizes.disconnect());
    owned.listen(window, 'resize', put);
    owned.listen(window, 'scroll', put, { capture: true, passive: true });
    return owned.dispose;
  }, [element, anchor, side, align, gap, slide]);
}
