/*
 * Stacks the home page's discovery sections in a scrolling column under a header that stays in
 * place. The carousel has its own error boundary, so a rendering error in it leaves the server
 * sections below standing.
 */
import { CompassIcon } from '../../kit/display/icons.ts';
import { ErrorBoundary } from '../../kit/error-boundary.tsx';
import { ColumnHeader } from './column-header.tsx';
import { DiscoverBannerCarousel } from './discover-banner-carousel.tsx';
import { FeaturedServers } from './featured-servers.tsx';
import { OfficialServers } from './official-servers.tsx';

export function DiscoverFeed() {
  return (
    <div className="flex min-w-0 grow flex-col">
      <ColumnHeader icon={<CompassIcon />} title="发现" />
      <div className="min-h-0 grow overflow-x-hidden overflow-y-auto p-3 pb-6">
        <ErrorBoundary>
          <DiscoverBannerCarousel />
        </ErrorBoundary>
        <OfficialServers />
        <FeaturedServers />
      </div>
    </div>
  );
}
