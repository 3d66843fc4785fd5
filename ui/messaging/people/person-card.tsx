import { type ReactNode, useMemo, useRef } from 'react';
import { createPortal } from 'react-dom';
import { Backdrop } from '../../kit/layers/backdrop.tsx';
import { useLayer } from '../../kit/layers/layer.ts';
import type { Anchor, Placement } from '../../kit/layers/place.ts';
import { usePlace } from '../../kit/layers/use-place.ts';

/** The edges of the clicked element; a DOMRect fits this type. */
export interface AnchorRect {
  x: number;
  y: number;
  right?: number;
}

const GAP = 8;
/** A card that would overflow the window's bottom ends this far below the clicked element's top. */
const REACH = 56;

/** Places the card beside the clicked element: touching it on the left, with a gap on the right. */
export function besideRect({ x, y, right = x }: AnchorRect, side: 'left' | 'right'): Anchor & Placement {
  const from = side === 'left' ? x + GAP : x;
  return { x: from, width: right - from, y, height: REACH, side, gap: GAP };
}

interface PersonCardProps {
  /** The accessible name. */
  label: string;
  onClose: () => void;
  anchorRect: AnchorRect;
  placement?: 'left' | 'right';
  height: number;
  children: ReactNode;
}

/** A 320 px card beside a user's avatar. A press outside only closes it. */
export function PersonCard({ label, onClose, anchorRect, placement = 'left', height, children }: PersonCardProps) {
  const card = useRef<HTMLDivElement>(null);
  const { x, y, right } = anchorRect;
  const beside = useMemo(() => besideRect({ x, y, right }, placement), [x, y, right, placement]);
  useLayer(card, { onEscape: onClose });
  usePlace(card, beside, beside);
  return createPortal(
    <Backdrop onClose={onClose} className="fixed inset-0 z-50 [app-region:no-drag]">
      <div
        ref={card}
        role="dialog"
        aria-label={label}
        tabIndex={-1}
        style={{ height }}
        className="fixed flex max-h-[calc(100vh-56px)] w-80 flex-col overflow-hidden rounded-l bg-raised shadow-float outline-none transition-[opacity,scale] duration-150 starting:scale-95 starting:opacity-0"
      >
        {children}
      </div>
    </Backdrop>,
    document.body,
  );
}
