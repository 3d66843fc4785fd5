/*
 * Shows the energy balance and turns each claim event into a reward flying to the pill's icon. A
 * flight stays in the list from the event until its animation reports landing, which removes it
 * and makes the pill glow for a moment.
 */
import { useRef, useState } from 'react';
import { useFlash } from '../../kit/hooks/use-flash.ts';
import { formatEnergyNumber } from '../../service/points/battle-progress.ts';
import { useWindowEvent } from '../../service/window/window-events.ts';
import { EnergyIcon } from '../energy-icon.tsx';
import { ENERGY_CLAIMED_EVENT } from '../tasks/task-queries.ts';
import { EnergyClaimFlight, type Flight } from './energy-claim-flight.tsx';

const GLOW_MS = 360;

export const PILL =
  'flex h-7 items-center rounded-full border border-white/10 bg-black/45 px-3 text-hint whitespace-nowrap text-muted';

/** The balance, with the animation of claimed rewards flying to it while the station is open. */
export function BalancePill({ open, balance }: { open: boolean; balance?: number }) {
  const icon = useRef<HTMLSpanElement>(null);
  const [flights, setFlights] = useState<Flight[]>([]);
  /** The last reward animation that arrived; set while the pill glows. */
  const [landed, setLanded] = useFlash<Flight>(GLOW_MS);

  useWindowEvent(ENERGY_CLAIMED_EVENT, (claim) => {
    const target = icon.current?.getBoundingClientRect();
    // An icon that is not laid out measures zero wide and would send the flight to the wrong
    // place, so such a claim gets no animation.
    if (!open || !claim || !target?.width) return;
    // The random part keeps the React keys apart when two claims fall in the same millisecond. The
    // target is the icon's centre: x 100 and width 20 give 110.
    const flight = {
      ...claim,
      id: Date.now() + Math.random(),
      targetX: target.x + target.width / 2,
      targetY: target.y + target.height / 2,
    };
    setFlights((flying) => [...flying, flight]);
  });

  const land = (flight: Flight) => {
    // Removal is by identity, which works because the animation hands back the very object it was
    // given.
    setFlights((flying) => flying.filter((one) => one !== flight));
    setLanded(flight);
  };

  return (
    <p className={`${PILL} ${open && landed ? 'energy-glow' : ''}`}>
      当前能量：<b className="text-note text-text tabular-nums">{formatEnergyNumber(balance)}</b>
      <span ref={icon} className="ml-1.5">
        <EnergyIcon />
      </span>
      {open && flights.map((flight) => <EnergyClaimFlight key={flight.id} flight={flight} onLanded={land} />)}
    </p>
  );
}
