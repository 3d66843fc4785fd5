import type { HTMLAttributes } from 'react';
import { sealed } from './layer.ts';

export interface BackdropProps extends HTMLAttributes<HTMLDivElement> {
  onClose?: () => void;
}

/** A full-area wrapper that closes what it holds when the press lands on the wrapper itself. */
export function Backdrop({ onClose, ...wrapper }: BackdropProps) {
  return (
    <div
      {...wrapper}
      {...sealed}
      // The press, not the click: a selection that began in a field may end out here.
      onPointerDown={(event) => {
        event.stopPropagation();
        if (event.target === event.currentTarget) onClose?.();
      }}
    />
  );
}
