/*
 * Loads the advertisements of a slot and shows them as a carousel, one picture at a time.
 * `useAdSlot` fetches the list and keeps the entries that have an image, `Carousel` picks the
 * current one and draws the controls, and `AdvertisementPicture` makes it clickable if it leads
 * somewhere. An error while rendering is caught by the boundary around the carousel, so it doesn't
 * take down the page around the slot.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { CarouselDot } from '../../kit/controls/carousel-dot.tsx';
import { CloseButton } from '../../kit/controls/close-button.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { ErrorBoundary } from '../../kit/error-boundary.tsx';
import { useCarousel } from '../../kit/hooks/use-carousel.ts';
import { recordsOf } from '../../kit/record.ts';
import { desktop } from '../../service/desktop.ts';
import { getApiAdSlotsBySlotCodeOptions } from '../../service/operations/platform/ad-slots.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import {
  type Advertisement,
  getAdvertisementAspectRatio,
  getAdvertisementCarouselInterval,
  hasAdImage,
  openAdvertisement,
} from '../../service/promotions/advertisement.ts';
import { resolveAdvertisementTarget } from '../../service/window/links.ts';

/** The advertisement slot above a guild's channels. */
export const SIDEBAR_AD_SLOT = 'server_sidebar_top';

/**
 * Kept apart from the hook so that other code can use the same query with the same settings. An
 * answer counts as fresh for 300,000 ms, or five minutes, and a failed request is retried once.
 */
export const adSlotQuery = (code: string) => ({
  ...getApiAdSlotsBySlotCodeOptions({ path: { slot_code: code } }),
  staleTime: 300_000,
  retry: 1,
  meta: { silent: true },
});

/** Fetches a slot's advertisements; the list is empty when there is nothing to show. */
export function useAdSlot(code: string) {
  // `select` unwraps the answer's own `data` field, so the cache still holds the whole answer.
  const { data, error } = useQuery({ ...adSlotQuery(code), select: (answer) => answer.data });
  // Logging in an effect gives one warning per error instead of one per render.
  useEffect(() => {
    if (error) console.warn('[AdvertisementSlot] 广告位加载失败:', code, error);
  }, [code, error]);
  // `ads` comes after the spread, so the filtered list replaces the raw one. Before the answer
  // arrives, the spread adds nothing and the other fields are undefined.
  return { ...data, ads: recordsOf(data?.ads).filter(hasAdImage) };
}

interface AdvertisementSlotProps {
  /**
   * Also resets the error boundary, so another slot gets a new try after a failure.
   */
  code: string;
  /** For example "2 / 1"; defaults to the slot's ratio. */
  aspectRatio?: string;
  /**
   * Without it, there is no close button. The slot doesn't hide itself, so the parent has to stop
   * rendering it.
   */
  onDismiss?: () => void;
  className?: string;
}

/** Shows one advertisement at a time; renders nothing if the slot is empty. */
export function AdvertisementSlot(slot: AdvertisementSlotProps) {
  // The carousel is a component of its own because a boundary catches only errors thrown below it.
  return (
    <ErrorBoundary resetKey={slot.code}>
      <Carousel {...slot} />
    </ErrorBoundary>
  );
}

function Carousel({ code, aspectRatio, onDismiss, className = '' }: AdvertisementSlotProps) {
  const { display_mode, carousel_interval_seconds, width, height, ads } = useAdSlot(code);
  // Computed from the filtered count, so entries without an image don't count. A falsy interval
  // also hides the dots.
  const interval = getAdvertisementCarouselInterval(display_mode, carousel_interval_seconds, ads.length);
  const [index, setIndex] = useCarousel(ads.length, interval);

  // Undefined for an empty list, in which case not even the frame or the close button is drawn.
  const ad = ads[index];
  if (!ad) return null;
  // The caller's ratio wins over the one derived from the slot's width and height.
  return (
    <div
      style={{ aspectRatio: aspectRatio ?? getAdvertisementAspectRatio(width, height) }}
      className={`group relative overflow-hidden rounded-m bg-raised ${className}`}
    >
      <AdvertisementPicture ad={ad} />
      {interval && (
        <div className="absolute inset-x-0 bottom-0 flex justify-center">
          {ads.map(({ id }, place) => (
            <CarouselDot
              key={id}
              aria-label={`展示第 ${place + 1} 条广告`}
              aria-current={ads[place] === ad || undefined}
              onClick={() => setIndex(place)}
            />
          ))}
        </div>
      )}
      {onDismiss && (
        <CloseButton
          label="关闭广告"
          title="关闭广告"
          onClick={onDismiss}
          size="s"
          round
          className="absolute top-1.5 right-1.5 bg-black/50 text-white"
        />
      )}
    </div>
  );
}

function AdvertisementPicture({ ad }: { ad: Advertisement }) {
  // `||` skips empty strings as well: an empty title falls back to the name, and an empty name to
  // the generic label.
  const title = ad.title || ad.name || '广告';
  // The second argument tells whether the desktop shell offers in-app navigation.
  const target = resolveAdvertisementTarget(ad, desktop.appNavigation !== undefined);
  const image = <Picture src={cdnUrl(ad.image_url?.trim())} alt={title} className="size-full object-cover" />;
  // An advertisement without a target stays a plain picture, so there is no button that does
  // nothing.
  if (!target) return image;
  const open = () => {
    if (target.type === 'zovo') console.info('[AdvertisementSlot] 打开应用内广告链接:', target.url);
    openAdvertisement(target);
  };
  // The label names the action, and `type="button"` keeps a click from submitting a surrounding
  // form.
  return (
    <button type="button" aria-label={`打开广告：${title}`} onClick={open} className="block size-full">
      {image}
    </button>
  );
}
