import type { HTMLAttributes, SyntheticEvent } from 'react';
import { stopBubbling } from './layer.ts';

export interface BackdropProps extends HTMLAttributes<HTMLDivElement> {
  onClose?: () => void;
}

/** A full-area wrapper that closes what it holds when the press lands on the wrapper itself. */
export function Backdrop({ onClose, ...wrapper }: BackdropProps) {
  const press = (event: SyntheticEvent) => {
    event.stopPropagation();
    if (event.target === event.currentTarget) onClose?.();
  };
  return (
    <div
      role="none"
      {...wrapper}
      {...stopBubbling}
      // The press, not the click: a selection that began in a field may end out here.
      onPointerDown={(event) => (event.button === 2 ? event.stopPropagation() : press(event))}
      // A right press closes with its menu event, which would else open the menu of what lies below.
      onContextMenu={(event) => {
        if (event.target === event.currentTarget) event.preventDefault();
        press(event);
      }}
    />
  );
}
