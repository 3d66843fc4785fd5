import type { HTMLAttributes, MouseEvent, SyntheticEvent } from 'react';
import { stopBubbling } from './layer.ts';

export interface BackdropProps extends HTMLAttributes<HTMLDivElement> {
  onClose?: () => void;
  /** For what may appear, or shrink, between the two presses of a double click. */
  ignoreDoubleClick?: boolean;
}

/** A full-area wrapper that closes what it holds when the press lands on the wrapper itself. */
export function Backdrop({ onClose, ignoreDoubleClick, ...wrapper }: BackdropProps) {
  const press = (event: SyntheticEvent) => {
    event.stopPropagation();
    if (event.target === event.currentTarget) onClose?.();
  };
  // Only mouse events count their presses.
  const countedPress = (event: MouseEvent) => {
    event.stopPropagation();
    if (!ignoreDoubleClick || !onClose || event.button === 2 || event.target !== event.currentTarget) return;
    // The focus stays inside, or goes where closing sends it.
    event.preventDefault();
    if (event.detail <= 1) onClose();
  };
  return (
    <div
      role="none"
      {...wrapper}
      {...stopBubbling}
      // The press, not the click: a selection that began in a field may end out here.
      onPointerDown={(event) => (event.button === 2 || ignoreDoubleClick ? event.stopPropagation() : press(event))}
      onMouseDown={countedPress}
      // A right press closes with its menu event, which would else open the menu of what lies below.
      onContextMenu={(event) => {
        if (event.target === event.currentTarget) event.preventDefault();
        press(event);
      }}
    />
  );
}
