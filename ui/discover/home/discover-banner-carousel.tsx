/*
 * Shows one home banner at a time as a picture under a clickable text layer. The query's list
 * feeds the carousel hook, whose index picks the banner, and the banner's target decides whether a
 * click leads anywhere. With several banners, dots select one directly.
 */
import { useQuery } from '@tanstack/react-query';
import { CarouselDot } from '../../kit/controls/carousel-dot.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import { useCarousel } from '../../kit/hooks/use-carousel.ts';
import { listOf } from '../../kit/record.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import { homeBannersQuery } from '../discover-queries.ts';
import { bannerTarget, openBannerTarget } from '../open-banner-target.ts';

export function DiscoverBannerCarousel() {
  const banners = listOf(useQuery(homeBannersQuery).data);
  const [current, show] = useCarousel(banners.length, 5000);
  const banner = banners[current];
  // Covers loading, failure without data and an empty list: the section then takes no space. The
  // hooks stand above this line because they must run on every render.
  if (!banner) return null;
  const { tag, tag_icon, title, description, image_url } = banner;
  const target = bannerTarget(banner);

  // The button covers the whole picture, and the dots are its later siblings, so they lie on top
  // and keep their own clicks. A label is given only if there is no title, as it would replace the
  // visible text for screen readers. A banner without a target leaves the button disabled.
  return (
    <section
      aria-roledescription="carousel"
      aria-label="活动推荐"
      className="relative mb-3 h-39 overflow-hidden rounded-l bg-window"
    >
      <Picture src={cdnUrl(image_url)} fallback={null} className="size-full object-cover" />
      <button
        type="button"
        aria-label={title ? undefined : '打开轮播图'}
        disabled={!target}
        onClick={() => openBannerTarget(target)}
        className="absolute inset-0 flex flex-col items-start justify-center gap-1.5 rounded-l bg-linear-to-r from-window/95 via-window/70 via-30% to-65% px-8 text-left focus-visible:-outline-offset-2"
      >
        {tag && (
          <Tag className="h-5">
            <Picture src={cdnUrl(tag_icon)} fallback={null} className="size-3" />
            {tag}
          </Tag>
        )}
        {title && <span className="max-w-2/3 truncate text-hero font-bold">{title}</span>}
        {description && <span className="max-w-2/3 truncate text-muted">{description}</span>}
      </button>
      {banners.length > 1 && (
        <div className="absolute right-4 bottom-1.5 flex">
          {[...banners.keys()].map((index) => (
            <CarouselDot
              key={index}
              aria-label={`第 ${index + 1} 张轮播图`}
              aria-current={index === current || undefined}
              onClick={() => show(index)}
            />
          ))}
        </div>
      )}
    </section>
  );
}
