/*
 * Turns a vertical drag on one edge into resize requests to the desktop client. The drag lives in
 * a ref, since the handlers share it and nothing drawn depends on it.
 */
import { type PointerEvent, useRef } from 'react';
import type { OverlayEdge } from '../../../bridge/payloads.ts';
import { desktop } from '../../service/desktop.ts';

/** A draggable edge of the overlay. Uses screen coordinates, since the window moves under the pointer. */
export function ResizeGrip({ edge }: { edge: OverlayEdge }) {
  const drag = useRef<{ fromY: number; fromHeight: number; height: number }>(undefined);

  const begin = ({ button, currentTarget, pointerId, screenY }: PointerEvent) => {
    if (button !== 0) return;
    // Capture keeps the moves coming when the pointer leaves the thin grip.
    currentTarget.setPointerCapture(pointerId);
    drag.current = { fromY: screenY, fromHeight: innerHeight, height: innerHeight };
  };
  const move = ({ screenY }: PointerEvent) => {
    if (!drag.current) return;
    const { fromY, fromHeight } = drag.current;
    // Starting 300 high, a move from y 500 to 480 asks for 320 at the top edge but 280 at the
    // bottom.
    drag.current.height = fromHeight + (edge === 'top' ? fromY - screenY : screenY - fromY);
    desktop.voiceOverlay?.resize(edge, drag.current.height, false);
  };
  const end = () => {
    // The last height is sent again with true to mark the end of the drag.
    if (drag.current) desktop.voiceOverlay?.resize(edge, drag.current.height, true);
    drag.current = undefined;
  };

  return (
    <div
      onPointerDown={begin}
      onPointerMove={move}
      onLostPointerCapture={end}
      className={`absolute inset-x-0 flex h-3 cursor-ns-resize touch-none items-center justify-center [app-region:no-drag] ${edge === 'top' ? 'top-0' : 'bottom-0'}`}
    >
      <span className="h-1 w-10 rounded-full bg-accent" />
    </div>
  );
}
