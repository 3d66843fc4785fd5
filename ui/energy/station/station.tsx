/*
 * Shows the station as a full-window dialog that slides in and out. `Station` keeps a
 * `StationLayer` mounted until its exit is over. On mounting, the layer preloads the artwork, and
 * its phase decides whether the loading cover or the content is visible. The tasks come in the
 * first render, the shop with the feed rows in a deferred one. The feed pagers belong to the
 * caller, so they do not depend on a single opening.
 */
import { type UIEvent, useDeferredValue, useEffect, useEffectEvent, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { Picture } from '../../kit/display/picture.tsx';
import { stopBubbling, useLayer } from '../../kit/layers/layer.ts';
import { useLeaving } from '../../kit/layers/leaving.ts';
import { resetOnOpen } from '../../kit/layers/opening.tsx';
import type { EnergySupplyOverlayProps } from '../energy-supply-overlay.tsx';
import { FeedMarqueeRow } from '../feed/feed-marquee-row.tsx';
import type { ShopFeedPager } from '../feed/feed-pager.ts';
import { stationImage } from '../images.ts';
import { EnergyExchangeShop } from '../shop/energy-exchange-shop.tsx';
import { EnergyDailyTasks } from '../tasks/energy-daily-tasks.tsx';
import { isArtworkLoaded, preloadEnergySupplyImages } from './preload-images.ts';
import { EnergySupplyLoading, EnergySupplySkeleton } from './station-covers.tsx';
import { StationHeader } from './station-header.tsx';
import '../energy.css';

/**
 * Must match `duration-320` on the layer, or the exit is cut short or the hidden layer lingers.
 */
const SLIDE_MS = 320;
/** The scroll offset at which the header's background is opaque. */
const OPAQUE_AT = 600;
const SIDE_FADE = 'absolute inset-y-0 hidden w-45 from-black min-[1440px]:block';

interface StationProps extends EnergySupplyOverlayProps {
  upperFeed: ShopFeedPager;
  lowerFeed: ShopFeedPager;
}

/**
 * After closing, the layer stays for 320 ms with `open` false and is then unmounted, so its phase
 * and scroll position start afresh next time.
 */
export const Station = resetOnOpen((props: StationProps) =>
  useLeaving(props.open ? [{ id: 'station' }] : [], SLIDE_MS).map(({ item }) => (
    <StationLayer key={item.id} {...props} />
  )),
);

/** One opening of the station; `open` is false during the exit animation. */
function StationLayer({ open, onClose, upperFeed, lowerFeed }: StationProps) {
  const layer = useRef<HTMLDivElement>(null);
  // `shadeHeader` sets this element's opacity to the scroll offset divided by 600, at most 1: an
  // offset of 150 gives 0.25.
  const headerGround = useRef<HTMLDivElement>(null);
  // With all artwork already in memory the loading cover is skipped.
  const [phase, setPhase] = useState<'loading' | 'ready' | 'timeout'>(isArtworkLoaded() ? 'ready' : 'loading');
  // The tasks render first; the shop follows while the station slides in.
  const shopDue = useDeferredValue(true, false);
  useLayer(layer, { active: open });
  useEscapeAnywhere(open, onClose);

  // Failed images count as settled, so `timeout` means only that the time limit was passed; the
  // station is then shown anyway. `void` keeps the promise from being returned to React, which
  // expects a cleanup function or nothing.
  useEffect(() => void preloadEnergySupplyImages().then((complete) => setPhase(complete ? 'ready' : 'timeout')), []);
  // Warms up the feed's pictures whenever a list changes. The result is ignored, so slow avatars
  // never hold back the station. Records without an item icon contribute an empty text, which the
  // filter drops.
  useEffect(() => {
    const pictures = [...upperFeed.list, ...lowerFeed.list].flatMap((record) => [
      record.avatarUrl,
      record.itemIconUrl ?? '',
    ]);
    void preloadEnergySupplyImages(pictures.filter(Boolean), 1000);
  }, [upperFeed.list, lowerFeed.list]);

  // Set on the DOM directly: as state, scrolling would re-render the whole station.
  const shadeHeader = ({ currentTarget }: UIEvent) =>
    headerGround.current?.style.setProperty('opacity', String(Math.min(1, currentTarget.scrollTop / OPAQUE_AT)));

  // The rows run in opposite directions, and each asks its own pager for more when its loop ends.
  // The shop receives this as its sticky top, so the feed appears together with the shop.
  const feed = (
    <section aria-label="兑换动态" className="mb-3 grid grid-cols-1 gap-2 py-3">
      <FeedMarqueeRow {...upperFeed} onLoopEnd={upperFeed.loadMore} />
      <FeedMarqueeRow {...lowerFeed} onLoopEnd={lowerFeed.loadMore} reverse />
    </section>
  );

  // The covers are siblings of the dialog, because inside it they would share its zero opacity
  // while loading. The dialog is inert as soon as it starts to close, so nothing in it can be
  // focused or clicked on the way out.
  return createPortal(
    <>
      <div
        ref={layer}
        role="dialog"
        aria-modal="true"
        aria-label="能量补给站"
        tabIndex={-1}
        inert={!open}
        {...stopBubbling}
        className={`fixed inset-0 z-40 bg-black outline-none transition-[opacity,translate] duration-320 ease-[cubic-bezier(0.22,1,0.36,1)] starting:translate-y-full starting:opacity-0 ${open ? '' : 'translate-y-full'} ${open && phase !== 'loading' ? '' : 'opacity-0'}`}
      >
        <StationHeader open={open} onClose={onClose} groundRef={headerGround} />
        <div
          onScroll={shadeHeader}
          className="relative isolate h-full scroll-pt-64 overflow-x-hidden overflow-y-scroll"
        >
          <div className="absolute inset-x-0 top-0 -z-1 mx-auto h-screen max-w-320">
            <Picture src={stationImage('bg.webp')} loading="eager" className="size-full object-cover object-top" />
            <div className={`left-0 bg-linear-to-r ${SIDE_FADE}`} />
            <div className={`right-0 bg-linear-to-l ${SIDE_FADE}`} />
          </div>
          <div className="mx-auto max-w-310 space-y-7 px-5 pt-87">
            <EnergyDailyTasks onNavigate={onClose} />
            {shopDue && <EnergyExchangeShop stickyTopExtra={feed} />}
          </div>
        </div>
      </div>
      <EnergySupplySkeleton timedOut={open && phase === 'timeout'} />
      <EnergySupplyLoading shown={open && phase === 'loading'} />
    </>,
    document.body,
  );
}

/** The layer stack sends Escape to the top layer only, but the station closes together with any layer above it. */
function useEscapeAnywhere(active: boolean, onEscape: () => void): void {
  // The effect event always calls the latest `onEscape` without adding the listener again.
  const onKeyDown = useEffectEvent(({ key, isComposing }: KeyboardEvent) => {
    // While an input method is composing, Escape belongs to the composition and must not close the
    // station.
    if (key === 'Escape' && !isComposing) onEscape();
  });
  useEffect(() => {
    // The listener goes as soon as closing starts, so Escape during the exit does not call
    // `onClose` again.
    if (!active) return;
    // Listen after the top layer has handled the key, which would otherwise reach the layer below the station.
    addEventListener('keydown', onKeyDown);
    return () => removeEventListener('keydown', onKeyDown);
  }, [active]);
}
