/*
 * Looks up an advertisement for the user after mounting and shows it as a modal dialog, with a
 * carousel when the slot allows one. The outer component owns the search and its cancellation; the
 * popup gets the finished slot and owns the open state and the index of the visible slide. Slides
 * receive that index as a flag and report back through one close callback. Closing changes only
 * the popup's own state, so the search isn't repeated.
 */
import { type CSSProperties, useEffect, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { CarouselDot } from '../../kit/controls/carousel-dot.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { DialogShell } from '../../kit/layers/dialog-shell.tsx';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import {
  type Advertisement,
  getAdvertisementCarouselInterval,
  openAdvertisement,
} from '../../service/promotions/advertisement.ts';
import { dismissStartupAdvertisementToday } from '../../service/promotions/advertisement-gating.ts';
import { type AdvertisementTarget, resolveAdvertisementTarget } from '../../service/window/links.ts';
import { findStartupAdvertisement, type StartupAdvertisement } from './startup-advertisement.ts';

/** The start-up advertisement, shown at most once per window session. */
export function StartupAdvertisementDialog({ userId }: { userId: string }) {
  const [found, setFound] = useState<StartupAdvertisement>();
  useEffect(() => {
    // Aborting on cleanup makes the search return undefined without marking the user as handled,
    // so a later mount can still search.
    const leaving = new AbortController();
    void findStartupAdvertisement(userId, leaving.signal).then((advertisement) => {
      // Don't interrupt a dialog that is already open.
      if (!document.querySelector('[aria-modal="true"]')) setFound(advertisement);
    });
    return () => leaving.abort();
  }, [userId]);
  return found && <AdvertisementPopup {...found} userId={userId} />;
}

/**
 * Uses || so that an empty title also falls through to the name, and then to the fixed text.
 */
const titleOf = ({ title, name }: Advertisement) => title || name || '活动推荐';

/** Fits the picture into the space that the rest of the dialog leaves. */
function pictureSize({ width = 0, height = 0, ads }: StartupAdvertisement, dots: boolean): CSSProperties {
  // Height in pixels of everything except the picture. Each optional part counts if at least one
  // ad has it, because the slides share one size. With descriptions, action buttons and dots it is
  // 248 + 48 + 52 + 32 = 380, so a 900px high window leaves the picture 520px, and a 450px one
  // gives the minimum of 120px.
  const below =
    248 + (ads.some((ad) => ad.description) ? 48 : 0) + (ads.some((ad) => ad.action_text) ? 52 : 0) + (dots ? 32 : 0);
  // An unknown or zero dimension falls back to the limit: 800px wide, 640px high.
  return {
    maxWidth: `min(100%, ${width > 0 ? Math.min(width, 800) : 800}px)`,
    maxHeight: `max(120px, min(${height > 0 ? Math.min(height, 640) : 640}px, 100vh - ${below}px))`,
  };
}

function AdvertisementPopup({ userId, ...slot }: StartupAdvertisement & { userId: string }) {
  const [open, setOpen] = useState(true);
  const [shown, setShown] = useState(0);
  const close = () => setOpen(false);

  const interval = getAdvertisementCarouselInterval(slot.display_mode, slot.carousel_interval_seconds, slot.ads.length);
  // Without an interval nothing rotates and no dots are drawn, so later ads would be unreachable;
  // only the first is kept.
  const ads = interval ? slot.ads : slot.ads.slice(0, 1);
  // Depends on the shown slide, so each change starts a new timer and a slide picked by its dot
  // stays for a full interval. With three ads, index 2 is followed by (2 + 1) % 3 = 0. In a hidden
  // page the timer runs on but the slide stays.
  useEffect(() => {
    if (!interval || !open) return;
    const timer = setInterval(() => {
      if (!document.hidden) setShown((shown + 1) % ads.length);
    }, interval);
    return () => clearInterval(timer);
  }, [interval, open, shown, ads.length]);

  // Measured with the reduced list, so ads that are never rendered reserve no space.
  const size = pictureSize({ ...slot, ads }, interval !== undefined);
  return (
    <DialogShell open={open} onClose={close} label={`活动推荐：${titleOf(ads[shown] as Advertisement)}`}>
      <div ref={focusFirstButton} className="flex min-h-0 flex-col overflow-y-auto">
        {/* The slides share one grid cell, so the dialog keeps its size. */}
        <div className="grid">
          {ads.map((ad, index) => (
            <Slide key={ad.id} ad={ad} size={size} shown={index === shown} onClose={close} />
          ))}
        </div>
        {interval && (
          <div className="mt-2 flex justify-center">
            {ads.map((ad, index) => (
              <CarouselDot
                key={ad.id}
                aria-label={`展示第 ${index + 1} 条活动`}
                aria-pressed={index === shown}
                onClick={() => setShown(index)}
              />
            ))}
          </div>
        )}
        <footer className="flex justify-between p-4">
          <Button
            look="ghost"
            onClick={() => {
              // Only this button records the dismissal for today; skipping or following an ad just
              // closes the popup.
              dismissStartupAdvertisementToday(userId);
              close();
            }}
          >
            今日不再提示
          </Button>
          <Button onClick={close}>跳过</Button>
        </footer>
      </div>
    </DialogShell>
  );
}

/** Skips the picture, so that a stray Enter doesn't open the advertisement. */
const focusFirstButton = (content: HTMLElement | null) =>
  content?.querySelector<HTMLElement>('button:not([data-picture], [inert] *)')?.focus({ focusVisible: false });

interface SlideProps {
  ad: Advertisement;
  size: CSSProperties;
  shown: boolean;
  onClose: () => void;
}

function Slide({ ad, size, shown, onClose }: SlideProps) {
  // Without a target the picture is not a button and the action button is left out, even if the ad
  // has an action text.
  const target = resolveAdvertisementTarget(ad);
  const follow = (to: AdvertisementTarget) => {
    openAdvertisement(to);
    onClose();
  };
  // The error handler closes the whole popup, also when the picture belongs to a slide that isn't
  // visible at the moment.
  const picture = (
    <Picture src={cdnUrl(ad.image_url)} alt={titleOf(ad)} loading="eager" style={size} onError={onClose} />
  );
  // Hidden slides lie in the same grid cell as the visible one. Being inert keeps them from taking
  // its clicks and focus, and focusFirstButton relies on it to pass over their buttons.
  return (
    <div
      inert={!shown}
      className={`col-start-1 row-start-1 flex flex-col items-center transition-opacity duration-300 ${shown ? '' : 'opacity-0'}`}
    >
      {target ? (
        <button type="button" data-picture aria-label={`查看活动：${titleOf(ad)}`} onClick={() => follow(target)}>
          {picture}
        </button>
      ) : (
        picture
      )}
      {ad.description && (
        // Takes the picture's width, however long the text is.
        <p className="mt-4 line-clamp-2 w-0 min-w-full px-6 text-center text-lead">{ad.description}</p>
      )}
      {target && ad.action_text?.trim() && (
        <Button look="primary" className="mt-4" onClick={() => follow(target)}>
          {ad.action_text}
        </Button>
      )}
    </div>
  );
}
