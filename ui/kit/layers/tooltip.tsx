/*
 * Wraps one element and shows a label next to it. Pointer and focus events only set or clear
 * `target`; an effect turns a target into `shown` after the delay, and `Bubble` is mounted while
 * both hold. `Bubble` renders into `document.body` and leaves its position to `usePlace`.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import type { Placement } from './place.ts';
import { usePlace } from './use-place.ts';

interface TooltipProps extends Pick<Placement, 'side' | 'align'> {
  /**
   * An empty label shows no bubble, even when `open` is true.
   */
  label: ReactNode;
  /** The single element that the tooltip describes. */
  children: ReactNode;
  /** Forces the tooltip open, wherever the pointer is. */
  open?: boolean;
}

/** A small label beside its element, shown 300 ms after hover or keyboard focus. */
export function Tooltip({ label, side = 'bottom', align = 'center', children, open }: TooltipProps) {
  // The span has `display: contents` and so no box of its own; its first child is measured
  // instead.
  const root = useRef<HTMLSpanElement>(null);
  const [target, setTarget] = useState<Element>();
  const [shown, setShown] = useState(false);
  // Once `open` is given, hover and focus no longer matter: false keeps the tooltip hidden.
  // Otherwise, clearing `target` hides it in the same render, before the effect resets `shown`.
  const beside = open === undefined ? shown && target : open && root.current?.firstElementChild;

  useEffect(() => {
    // Without this reset, the next hover would show the tooltip with no delay.
    if (!target) return setShown(false);
    const timer = setTimeout(() => setShown(true), 300);
    // Leaving after, say, 200 ms cancels the timer, so a pointer passing over shows nothing.
    return () => clearTimeout(timer);
  }, [target]);

  const hide = () => setTarget(undefined);
  return (
    <span
      ref={root}
      role="none"
      className="contents"
      onPointerEnter={(event) => setTarget(event.currentTarget.firstElementChild ?? undefined)}
      onPointerLeave={hide}
      onPointerDown={hide}
      onFocus={(event) =>
        event.target.matches(':focus-visible') && setTarget(event.currentTarget.firstElementChild ?? undefined)
      }
      onBlur={hide}
    >
      {children}
      {beside && label && <Bubble target={beside} label={label} side={side} align={align} />}
    </span>
  );
}

function Bubble({ target, label, side, align }: Omit<TooltipProps, 'children'> & { target: Element }) {
  const element = useRef<HTMLDivElement>(null);
  // Runs in a layout effect, so the bubble has its position before the first paint.
  usePlace(element, target, { side, align, gap: 8 });
  return createPortal(
    <div
      ref={element}
      role="tooltip"
      className="pointer-events-none fixed z-60 max-w-75 wrap-break-word rounded-s bg-hover px-2.5 py-1 text-hint text-text shadow-float transition-opacity duration-150 starting:opacity-0"
    >
      {label}
    </div>,
    document.body,
  );
}
