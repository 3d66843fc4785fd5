// Code shared by the members panel and the search panel.
import type { UseInfiniteQueryResult } from '@tanstack/react-query';

/** The origin recorded for a direct chat that is opened from a panel. */
export interface ChannelPlace {
  guildId: string;
  guildName: string;
  channelId: string;
  channelName: string;
}

/**
 * A list's `onScroll` that loads the next page near its end. Only scrolling loads pages: otherwise a list that is short
 * because few members match would load all of a guild of 300,000.
 */
export const nextPageWithin = (distance: number, pages: UseInfiniteQueryResult) => (left: number) => {
  if (left < distance && pages.hasNextPage && !pages.isFetchingNextPage) void pages.fetchNextPage();
};
