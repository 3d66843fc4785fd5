import { type HTMLAttributes, type MouseEvent, type SyntheticEvent, use } from 'react';
import { stopBubbling } from './layer.ts';
import { PaneShown } from './opening.tsx';

interface BackdropProps extends HTMLAttributes<HTMLDivElement> {
  onClose?: () => void;
  /** For content that may appear or shrink between the two clicks of a double click. */
  ignoreDoubleClick?: boolean;
}

/** A full-area wrapper that calls `onClose` when the wrapper itself is pressed. */
export function Backdrop({ onClose, ignoreDoubleClick, ...wrapper }: BackdropProps) {
  const press = (event: SyntheticEvent) => {
    event.stopPropagation();
    if (event.target === event.currentTarget) onClose?.();
  };
  // Only mouse events carry a click count (`detail`); pointer events don't.
  const countedPress = (event: MouseEvent) => {
    event.stopPropagation();
    if (!ignoreDoubleClick || !onClose || event.button === 2 || event.target !== event.currentTarget) return;
    // Keep the press from moving the focus.
    event.preventDefault();
    if (event.detail <= 1) onClose();
  };
  return (
    <div
      role="none"
      hidden={!use(PaneShown)}
      {...wrapper}
      {...stopBubbling}
      // Close on press, not on click: a text selection that began in a field may end on the backdrop.
      onPointerDown={(event) => (event.button === 2 || ignoreDoubleClick ? event.stopPropagation() : press(event))}
      onMouseDown={countedPress}
      // A right click closes on `contextmenu`, which would otherwise open the menu of the element below.
      onContextMenu={(event) => {
        if (event.target === event.currentTarget) event.preventDefault();
        press(event);
      }}
    />
  );
}
