/*
 * Animates one claimed reward from its start point to its target, then reports the landing once.
 * Movement, scale and opacity are separate animations of equal duration on the same element. The
 * parent must unmount the component on landing, since the finished dot otherwise stays in the
 * document, fully transparent.
 */
import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { EnergyIcon } from '../energy-icon.tsx';

export interface Flight {
  id: number;
  reward: number;
  /**
   * Start and target are viewport coordinates of the dot's centre; the negative offsets in its
   * class pull the dot back by half its size.
   */
  startX: number;
  startY: number;
  targetX: number;
  targetY: number;
}

const FLIGHT_MS = 620;
const STREAK = 'absolute top-0 right-0 -translate-y-1/2 rounded-full bg-linear-to-r from-transparent to-[#5ff6ff]';

export function EnergyClaimFlight({ flight, onLanded }: { flight: Flight; onLanded: (flight: Flight) => void }) {
  const { startX, startY, targetX, targetY } = flight;
  const dot = useRef<HTMLDivElement>(null);
  // The parent may pass a new `onLanded` on every render; as an effect event it stays out of the
  // dependencies and does not restart the flight.
  const land = useEffectEvent(() => onLanded(flight));

  // A layout effect starts the animation before the first paint, so the dot never flashes in the
  // window's corner.
  useLayoutEffect(() => {
    const element = dot.current;
    if (!element) return;
    // Reduced motion shortens the flight to 1 ms instead of skipping it, because `onfinish` must
    // still report the landing.
    const duration = matchMedia('(prefers-reduced-motion: reduce)').matches ? 1 : FLIGHT_MS;
    const play = (keyframes: PropertyIndexedKeyframes) => element.animate(keyframes, { duration, fill: 'both' });
    const move = play({
      translate: [`${startX}px ${startY}px`, `${targetX}px ${targetY}px`],
      easing: 'cubic-bezier(0.22, 0.61, 0.36, 1)',
    });
    move.onfinish = () => land();
    const animations = [
      move,
      play({ scale: [0.9, 1, 0.72], offset: [0, 0.18, 1], easing: 'ease-out' }),
      play({ opacity: [0, 1, 1, 0], offset: [0, 0.1, 0.82, 1] }),
    ];
    return () => {
      // Cancelling fires no `onfinish`, so an unmounted flight does not land.
      for (const animation of animations) animation.cancel();
    };
  }, [startX, startY, targetX, targetY]);

  // In the body, `fixed` refers to the viewport even while the station is being translated.
  return createPortal(
    <div
      ref={dot}
      aria-hidden="true"
      data-energy-flight
      className="pointer-events-none fixed -top-3.5 -left-3.5 z-55 size-7"
    >
      <div
        style={{ rotate: `${Math.atan2(targetY - startY, targetX - startX)}rad` }}
        className="absolute top-1/2 left-1/2"
      >
        <div className={`h-2 w-14 blur-xs ${STREAK}`} />
        <div className={`h-0.75 w-20 ${STREAK}`} />
      </div>
      <div className="relative rounded-full shadow-[0_0_16px_var(--color-accent)]">
        <EnergyIcon kind="energy-dot" size={28} />
      </div>
    </div>,
    document.body,
  );
}
