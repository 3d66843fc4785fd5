import type { ReactNode } from 'react';
import { CrashNotice } from '../kit/display/crash-notice.tsx';
import { ErrorBoundary } from '../kit/error-boundary.tsx';
import { PaneShown } from '../kit/layers/opening.tsx';
import './discover-pane.css';
import type { DiscoverTab } from './discover-route.ts';

/** One of the stacked tab panes. A hidden pane keeps its layout, and so its scroll position. */
export function DiscoverPane({ tab, active, children }: { tab: DiscoverTab; active: boolean; children: ReactNode }) {
  return (
    <div data-discover-pane={tab} aria-hidden={!active} className="discover-pane">
      <ErrorBoundary resetKey={active} fallback={(retry) => <CrashNotice onRetry={retry} />}>
        <PaneShown value={active}>{children}</PaneShown>
      </ErrorBoundary>
    </div>
  );
}
