/*
 * Shows the popular communities as an endlessly scrolling grid. The outer component measures its
 * width first and mounts the pages only once that is above 0, because the page size depends on it.
 * From then on, a marker below the cards asks for the next page as it nears the viewport, and the
 * footer reports loading, emptiness, failure or the end.
 */
import { useInfiniteQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Button } from '../kit/controls/button.tsx';
import { EmptyState } from '../kit/display/empty-state.tsx';
import { FailedState } from '../kit/display/failed-state.tsx';
import { FireIcon } from '../kit/display/icons.ts';
import { ListEndMarker } from '../kit/display/list-end-marker.tsx';
import { LoadingLine } from '../kit/display/loading-state.tsx';
import { Skeleton } from '../kit/display/skeleton.tsx';
import { useElementSize } from '../kit/hooks/use-element-size.ts';
import { useScrolledIntoView } from '../kit/hooks/use-scrolled-into-view.ts';
import { COMMUNITY_GRID, communityColumns, FeaturedCommunityCard } from './cards/featured-community-card.tsx';
import { useOpenDiscoverGuild } from './cards/open-discover-guild.ts';
import { hotCommunitiesQuery } from './discover-queries.ts';

export function HotCommunities() {
  const [measure, { width }] = useElementSize();
  return (
    <div className="h-full overflow-y-scroll px-4.25 pt-3">
      <h2 className="mb-3 flex h-14 items-center text-title font-semibold">热门社区</h2>
      <div ref={measure}>{width > 0 && <CommunityPages firstWidth={width} />}</div>
    </div>
  );
}

/** The page size is fixed at three rows of the first measured width: varying sizes would skip communities. */
function CommunityPages({ firstWidth }: { firstWidth: number }) {
  // Only the first render's value is kept. With four columns a page holds 12; if it grew to 15
  // after the first page, the second would begin at the 16th community and 13 to 15 would never
  // appear.
  const [pageSize] = useState(3 * communityColumns(firstWidth));
  const query = useInfiniteQuery(hotCommunitiesQuery(pageSize));
  const { data, hasNextPage, isPending, isFetchingNextPage, isFetchNextPageError } = query;
  const openGuild = useOpenDiscoverGuild();
  // With `cancelRefetch` off, a call during a running fetch is ignored instead of cancelling it
  // and starting again.
  const loadMore = () => query.fetchNextPage({ cancelRefetch: false });
  // Only a successful response re-arms the marker, so a failed page is retried when it scrolls into view again.
  const marker = useScrolledIntoView(loadMore, { margin: 300, enabled: hasNextPage, renewOn: query.dataUpdatedAt });
  // Also true before any data has arrived, which is why the footer checks `isPending` first.
  const isEmpty = !data?.pages.some(({ list }) => list.length > 0);

  const footer = () => {
    if (isPending) return null;
    if (isFetchingNextPage) return <LoadingLine className="py-6">加载中…</LoadingLine>;
    // With no cards at all, an error gets its retry button here, and that button repeats the whole
    // query.
    if (isEmpty) {
      return (
        <EmptyState icon={<FireIcon />} title="暂无热门社区" className="py-32">
          {query.isError && (
            <Button size="s" onClick={() => query.refetch()}>
              重试
            </Button>
          )}
        </EmptyState>
      );
    }
    // The cards already loaded stay on screen, and a retry asks only for the page that failed.
    if (isFetchNextPageError) return <FailedState onRetry={loadMore} />;
    return !hasNextPage && <ListEndMarker />;
  };

  return (
    <>
      <div className={COMMUNITY_GRID}>
        {isPending && [...Array(pageSize).keys()].map((place) => <Skeleton key={place} className="h-71.5 rounded-m" />)}
        {data?.pages.flatMap(({ page, list }) =>
          list.map((guild) => <FeaturedCommunityCard key={`${page}:${guild.id}`} guild={guild} onClick={openGuild} />),
        )}
      </div>
      <div ref={marker} className="h-px" />
      {footer()}
    </>
  );
}
