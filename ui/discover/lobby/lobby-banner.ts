import { trimmedText } from '../../kit/record.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import type { Banner } from '../../service/promotions/banner.ts';
import { bannerTarget } from '../open-banner-target.ts';

/** The carousel shows only pictures, so a banner without one is left out. */
export function toLobbyBanner(banner: Banner, index: number) {
  const image = trimmedText(banner.image_url);
  if (!image) return undefined;
  return {
    id: banner.id ?? `banner-${index}`,
    image: cdnUrl(image),
    title: trimmedText(banner.title),
    target: bannerTarget(banner),
  };
}
