/** The queries of the hot communities and the home page. The lobby's are in `service/first-screen.ts`. */
import { infiniteQueryOptions, queryOptions } from '@tanstack/react-query';
import { fetchBanners, fetchDiscoverPage } from '../service/first-screen.ts';

/**
 * `page_size` isn't part of the key, so callers with different sizes share one cache entry.
 */
export const hotCommunitiesQuery = (page_size: number) =>
  infiniteQueryOptions({
    queryKey: ['guilds', 'discover', 'featured'],
    // Each page carries its own number and size, because `getNextPageParam` reads them from the
    // last page.
    queryFn: async ({ pageParam: page, signal }) => ({
      ...(await fetchDiscoverPage({ page, page_size }, signal)),
      page,
      page_size,
    }),
    initialPageParam: 1,
    // With 45 guilds in pages of 20, page 2 reaches 40 and page 3 follows; 60 isn't below 45, so
    // it is the last.
    getNextPageParam: (last) => (last.page * last.page_size < last.total ? last.page + 1 : undefined),
    staleTime: 120_000,
  });

export const OFFICIAL_PAGE_SIZE = 3;

export const officialPageQuery = (page: number) =>
  queryOptions({
    queryKey: ['guilds', 'discover', 'official', page],
    queryFn: ({ signal }) => fetchDiscoverPage({ is_official: true, page, page_size: OFFICIAL_PAGE_SIZE }, signal),
    staleTime: 120_000,
  });

export const homeBannersQuery = queryOptions({ queryKey: ['banners'], queryFn: fetchBanners, staleTime: 300_000 });
