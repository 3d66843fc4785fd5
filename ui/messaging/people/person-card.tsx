import { type ReactNode, useMemo, useRef } from 'react';
import { createPortal } from 'react-dom';
import { Backdrop } from '../../kit/layers/backdrop.tsx';
import { useLayer } from '../../kit/layers/layer.ts';
import type { Anchor, Placement } from '../../kit/layers/place.ts';
import { usePlace } from '../../kit/layers/use-place.ts';

/** The edges of what was clicked; a DOMRect is one too. */
export interface AnchorRect {
  x: number;
  y: number;
  right?: number;
}

const GAP = 8;
/** A card that would pass the window's lower edge ends this far below the upper edge of what was clicked. */
const REACH = 56;

/** Beside what was clicked. At its left the card touches it, at its right there is a gap. */
export function besideRect({ x, y, right = x }: AnchorRect, side: 'left' | 'right'): Anchor & Placement {
  const from = side === 'left' ? x + GAP : x;
  return { x: from, width: right - from, y, height: REACH, side, gap: GAP };
}

export interface PersonCardProps {
  /** Its name for those who can't see. */
  label: string;
  onClose: () => void;
  anchorRect: AnchorRect;
  placement?: 'left' | 'right';
  height: number;
  children: ReactNode;
}

/** A card of 320 px beside somebody's avatar. The window under it only closes it. */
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
