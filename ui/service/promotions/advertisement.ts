/** The service's advertisement slots: the start-up pop-up and a guild's sidebar. */

import { clamp } from '../../kit/clamp.ts';
import { isText } from '../../kit/record.ts';
import { desktop } from '../desktop.ts';
import { type AdvertisementTarget, openHttpLink } from '../window/links.ts';

export interface Advertisement {
  id: number;
  title?: string;
  name?: string;
  /** An object key. */
  image_url?: string;
  description?: string;
  action_text?: string;
  zovo_url?: string;
  link_url?: string;
}

export interface AdSlot {
  /** "carousel" shows its advertisements in turn, anything else one of them. */
  display_mode?: string;
  carousel_interval_seconds?: number;
  width?: number;
  height?: number;
  ads?: Advertisement[] | null;
}

/** Only ads with a picture can be shown. */
export const hasAdImage = ({ image_url }: { image_url?: string | null }): boolean => isText(image_url);

/** A CSS `aspect-ratio` value. */
export const getAdvertisementAspectRatio = (width = 0, height = 0): string =>
  width > 0 && height > 0 ? `${width} / ${height}` : '28 / 13';

/** The carousel interval in milliseconds; undefined for a slot that doesn't rotate. */
export function getAdvertisementCarouselInterval(mode: unknown, seconds: unknown, count: number): number | undefined {
  if (mode !== 'carousel' || count < 2) return undefined;
  return Number.isFinite(seconds) ? 1000 * clamp(seconds as number, 1, 3600) : 5000;
}

/** Opens an ad's target, in the application or in the browser. */
export function openAdvertisement({ type, url }: AdvertisementTarget): void {
  if (type === 'zovo') desktop.appNavigation?.openInMain(url);
  else openHttpLink(url);
}
