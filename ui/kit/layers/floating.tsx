import { type HTMLAttributes, use, useRef } from 'react';
import { createPortal } from 'react-dom';
import { classes } from '../classes.ts';
import { Backdrop } from './backdrop.tsx';
import { stopBubbling, useLayer } from './layer.ts';
import { PaneShown } from './opening.tsx';
import type { Anchor, Placement } from './place.ts';
import { usePlace } from './use-place.ts';

export interface FloatingProps extends Placement, Omit<HTMLAttributes<HTMLDivElement>, 'onClick'> {
  /** An element, which the panel follows, or a rectangle or point in the window. */
  anchor: Element | Anchor;
  /** Called on Escape or an outside press. */
  onClose: () => void;
  takesFocus?: boolean;
  /** An outside press only closes the panel and doesn't reach the elements below. */
  modal?: boolean;
}

/**
 * An anchored popover: the base of menus, option lists and cards. The arrow keys move the focus inside it.
 * `{popup.anchor && <Floating anchor={popup.anchor} onClose={popup.close}>…</Floating>}`
 */
export function Floating({
  anchor,
  onClose,
  takesFocus,
  modal,
  side,
  align,
  gap,
  slide,
  className,
  ...panel
}: FloatingProps) {
  const element = useRef<HTMLDivElement>(null);
  useLayer(element, {
    anchor: anchor instanceof Element ? anchor : undefined,
    onEscape: onClose,
    onPressOutside: modal ? undefined : onClose,
    takesFocus,
    arrowKeys: true,
  });
  usePlace(element, anchor, { side, align, gap, slide });
  return createPortal(
    <>
      {modal && <Backdrop onClose={onClose} className="fixed inset-0 z-50 [app-region:no-drag]" />}
      <div
        tabIndex={-1}
        hidden={!use(PaneShown)}
        {...panel}
        {...stopBubbling}
        ref={element}
        className={classes(
          'fixed z-50 max-h-[calc(100vh-56px)] overflow-y-auto overscroll-contain rounded-m bg-raised shadow-float outline-none transition-[opacity,scale] duration-150 [app-region:no-drag] starting:scale-95 starting:opacity-0',
          className,
        )}
      />
    </>,
    document.body,
  );
}
