/*
 * Rotates the lobby's promotional banners and lets the user open the current one or pick another.
 * Banners are converted first, the carousel hook then keeps the current index, and every slide
 * stays mounted so that two of them can cross-fade. One button covers the whole picture and opens
 * the current target; the dots come after it in the document and so lie above it.
 */
import { useQuery } from '@tanstack/react-query';
import { type ReactNode, use, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { stepFocus } from '../../kit/controls/behaviour/arrow-keys.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { useCarousel } from '../../kit/hooks/use-carousel.ts';
import { PaneShown } from '../../kit/layers/opening.tsx';
import { listOf } from '../../kit/record.ts';
import { lobbyBannersQuery } from '../../service/first-screen.ts';
import { openBannerTarget } from '../open-banner-target.ts';
import { toLobbyBanner } from './lobby-banner.ts';
import './lobby-promo-carousel.css';

/** The carousel runs all the time, so a slide change only alters the opacity of compositor layers, with no repaint. */
export function LobbyPromoCarousel() {
  // An unusable banner becomes an empty array, which `flatMap` drops. The index is the place in
  // the unfiltered list, so fallback ids don't shift when a banner is left out.
  const banners = listOf(useQuery(lobbyBannersQuery).data).flatMap((one, index) => toLobbyBanner(one, index) ?? []);
  const [paused, setPaused] = useState(false);
  // Slides turn every four seconds, but only while the surrounding pane is shown and neither
  // pointer nor focus is on the carousel.
  const turns = use(PaneShown) && !paused;
  const [current, show] = useCarousel(banners.length, turns ? 4000 : undefined);
  // Navigating away hides the carousel under the pointer, so no leave event would unpause it.
  useEffect(() => () => setPaused(false), []);
  // Undefined when there are no banners or the index lies past the end of a shortened list. The
  // hooks stand above this return, since React needs them in the same order on each render.
  const shown = banners[current];
  if (!shown) return null;

  // When focus moves between the buttons inside, blur keeps the carousel paused; only focus that
  // leaves it starts the rotation again.
  return (
    <section
      aria-roledescription="carousel"
      aria-label="ZOVO 活动推荐"
      onPointerEnter={() => setPaused(true)}
      onPointerLeave={() => setPaused(false)}
      onFocus={() => setPaused(true)}
      onBlur={({ currentTarget, relatedTarget }) => setPaused(currentTarget.contains(relatedTarget))}
      className="group relative isolate h-14 overflow-hidden rounded-full bg-raised"
    >
      {banners.map(({ id, image, title }, index) => (
        <Slide key={id} shown={index === current}>
          <Picture
            src={image}
            alt={title}
            fallback={<p className="truncate px-7 text-center leading-14 text-muted">{title}</p>}
            className="size-full object-cover transition-transform duration-300 group-hover:scale-102"
          />
        </Slide>
      ))}
      <button
        type="button"
        aria-label={shown.title || '打开轮播图'}
        onClick={() => openBannerTarget(shown.target)}
        className="absolute inset-0 rounded-full focus-visible:-outline-offset-2"
      />
      <div
        role="tablist"
        aria-label="选择活动"
        onKeyDown={(event) => stepFocus(event, '[role=tab]')?.click()}
        className="absolute bottom-0 left-1/2 flex -translate-x-1/2"
      >
        {banners.map(({ id }, index) => (
          <button
            key={id}
            type="button"
            role="tab"
            aria-label={`第 ${index + 1} 张轮播图`}
            aria-selected={index === current}
            tabIndex={index === current ? 0 : -1}
            onClick={() => show(index)}
            className="promo-dot relative size-6 before:absolute before:inset-x-2 before:bottom-1 before:h-1 before:rounded-full before:bg-white/45 after:absolute after:inset-x-0.5 after:bottom-1 after:h-1 after:rounded-full after:bg-white after:opacity-0 focus-visible:-outline-offset-2 aria-selected:after:opacity-100"
          />
        ))}
      </div>
    </section>
  );
}

/** Fades by script: the style sheet's idle animation would force a CSS transition onto the main thread. */
function Slide({ shown, children }: { shown: boolean; children: ReactNode }) {
  const slide = useRef<HTMLDivElement>(null);
  // Starts at the current value, so a slide doesn't fade when it first mounts.
  const wasShown = useRef(shown);
  // A layout effect runs before the browser paints. Later, the slide would flash at its final
  // opacity for a frame before the fade began.
  useLayoutEffect(() => {
    if (shown === wasShown.current) return;
    // Recorded before the reduced-motion check, so that the next change is still compared with the
    // right state.
    wasShown.current = shown;
    if (matchMedia('(prefers-reduced-motion: reduce)').matches) return;
    // The animation has no fill, so after 300 ms the class decides the opacity again, at the same
    // value the fade ended on.
    slide.current?.animate({ opacity: shown ? [0, 1] : [1, 0] }, { duration: 300, easing: 'ease-in-out' });
  }, [shown]);
  return (
    <div ref={slide} aria-hidden={!shown} className="promo-slide absolute inset-0 aria-hidden:opacity-0">
      {children}
    </div>
  );
}
