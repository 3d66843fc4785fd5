// What the members panel and the search panel have in common.
import type { UseInfiniteQueryResult } from '@tanstack/react-query';

/** Where a direct chat that is opened from a panel has its origin. */
export interface ChannelPlace {
  guildId: string;
  guildName: string;
  channelId: string;
  channelName: string;
}

/**
 * A list's `onScroll` that loads the next page near its end. Only scrolling does: a list that is short because few
 * members match would else load a guild of 300,000.
 */
export const nextPageWithin = (distance: number, pages: UseInfiniteQueryResult) => (left: number) => {
  if (left < distance && pages.hasNextPage && !pages.isFetchingNextPage) void pages.fetchNextPage();
};
