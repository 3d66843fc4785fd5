// The overlays that cover the station while its artwork loads.
import { type HTMLAttributes, useEffect, useState } from 'react';
import { Picture } from '../../kit/display/picture.tsx';
import { Spinner } from '../../kit/display/spinner.tsx';
import { useLeaving } from '../../kit/layers/leaving.ts';
import { stationImage } from '../images.ts';

/**
 * Must match `duration-200` in `Cover`: a shorter time would cut the fade off.
 */
const FADE_MS = 200;
/**
 * Counted from the timeout, not from when the skeleton appears, so it is due from 200 ms to 900
 * ms, which is 700 ms.
 */
const SKELETON_MS = 900;

/**
 * The list of at most one item lets `useLeaving` keep the cover rendered while it fades out.
 * During that time it ignores the pointer, so clicks reach the station below.
 */
function Cover({ shown, className, ...cover }: { shown: boolean } & HTMLAttributes<HTMLDivElement>) {
  return useLeaving(shown ? [{ id: 'cover' }] : [], FADE_MS).map(({ item, leaving }) => (
    <div
      key={item.id}
      {...cover}
      className={`fixed inset-0 z-50 transition-opacity duration-200 starting:opacity-0 ${className} ${leaving ? 'pointer-events-none opacity-0' : ''}`}
    />
  ));
}

export function EnergySupplyLoading({ shown }: { shown: boolean }) {
  return (
    <Cover
      shown={shown}
      role="status"
      aria-live="polite"
      className="flex flex-col items-center justify-center gap-5 bg-black"
    >
      <Picture src={stationImage('logo.svg')} alt="ZOVO" loading="eager" className="h-11" />
      <p className="flex items-center gap-2 text-muted">
        <span aria-hidden="true">
          <Spinner className="size-4" />
        </span>
        正在进入补给站...
      </p>
    </Cover>
  );
}

/** Shown briefly after the loading screen if preloading the artwork timed out. */
export function EnergySupplySkeleton({ timedOut }: { timedOut: boolean }) {
  const [due, setDue] = useState(false);
  useEffect(() => {
    if (!timedOut) return;
    // The first timer waits until the loading screen has faded out, so that the two covers do not
    // overlap. The third argument is the value handed to `setDue`.
    const timers = [setTimeout(setDue, FADE_MS, true), setTimeout(setDue, SKELETON_MS, false)];
    // If `timedOut` ends early, both timers are dropped; the skeleton hides anyway, as it needs
    // `timedOut` as well as `due`.
    return () => timers.forEach(clearTimeout);
  }, [timedOut]);
  return (
    <Cover shown={timedOut && due} aria-hidden="true" className="pointer-events-none bg-black/20 px-5 pt-87">
      <div className="mx-auto h-58 max-w-300 animate-pulse rounded-l bg-white/8" />
    </Cover>
  );
}
