import { Activity, type ReactNode, useEffect, useState } from 'react';
import { type ContentTransitionTarget, GuildRail } from '../guilds/rail/guild-rail.tsx';
import { ErrorBoundary } from '../kit/error-boundary.tsx';
import { PaneShown } from '../kit/layers/opening.tsx';
import { useRoute, useRouter } from '../kit/router.ts';
import { CoachPendingOrderBadge } from '../marketplace/presence/coach-pending-order-badge.tsx';
import { CompanionPresence } from '../marketplace/presence/companion-presence.tsx';
import { startedRecordings } from '../voice/panel/started-recordings.ts';
import { ClientDownloadBanner } from './banners/client-download-banner.tsx';
import { ClientNoticeBanner } from './banners/client-notice-banner.tsx';
import { StartupAdvertisementGate } from './banners/startup-advertisement-gate.tsx';
import { afterArrival, afterFailure, afterStart } from './content-transition.ts';
import { PageBoundary } from './page-boundary.tsx';
import { TitleBar } from './title-bar/title-bar.tsx';

/** These pages keep their state while another one is shown. */
const PERSISTENT_PAGE_ROUTES: readonly string[] = ['/discover'];

/** The main window: title bar, guild rail and the page area. */
export function AppShell({ children }: { children: ReactNode }) {
  const router = useRouter();
  const { pattern, path } = useRoute();
  const [kept, setKept] = useState<ReadonlyMap<string, ReactNode>>(new Map());
  const [pending, setPending] = useState<ContentTransitionTarget>();
  const persistent = PERSISTENT_PAGE_ROUTES.includes(pattern);
  if (persistent && !kept.has(pattern)) setKept(new Map(kept).set(pattern, children));

  // The previous page, or the application, may have crashed during a recording.
  useEffect(() => void startedRecordings.stopRest(), []);
  useEffect(() => {
    const stopArrivals = router.subscribe(() => setPending((target) => afterArrival(target, router.get().path)));
    const stopFailures = router.onFailed((address, error) =>
      setPending((target) => afterFailure(target, address, error)),
    );
    return () => {
      stopArrivals();
      stopFailures();
    };
  }, [router]);

  return (
    <ClientDownloadBanner>
      {(banner) => (
        <div className={`flex h-full flex-col ${banner ? 'pt-12' : ''}`}>
          <TitleBar />
          <ErrorBoundary resetKey={path}>
            <ClientNoticeBanner />
          </ErrorBoundary>
          <ErrorBoundary resetKey={path}>
            <StartupAdvertisementGate />
          </ErrorBoundary>
          <ErrorBoundary resetKey={path}>
            <CompanionPresence />
          </ErrorBoundary>
          <div className="flex min-h-0 grow bg-rail">
            <GuildRail
              onContentTransitionStart={(target) =>
                setPending((now) => afterStart(now, target, { path, discoverKept: kept.has('/discover') }))
              }
              onContentTransitionEnd={(target) => setPending((now) => (now === target ? undefined : now))}
            />
            <main className="relative min-w-0 grow overflow-hidden rounded-tl-l bg-page">
              {[...kept].map(([route, page]) => (
                <KeptPage key={route} shown={route === pattern}>
                  <PageBoundary path={route}>{page}</PageBoundary>
                </KeptPage>
              ))}
              {!persistent && <PageBoundary path={path}>{children}</PageBoundary>}
              {pending && <div className="absolute inset-0 z-40 bg-page" />}
              <ErrorBoundary resetKey={path}>
                <CoachPendingOrderBadge />
              </ErrorBoundary>
            </main>
          </div>
        </div>
      )}
    </ClientDownloadBanner>
  );
}

/**
 * A page that keeps its state while hidden. `Activity` hides with `display: none`, which would discard the layout;
 * inside `content-visibility: hidden` the browser never applies that style, so a return only has to paint.
 */
function KeptPage({ shown, children }: { shown: boolean; children: ReactNode }) {
  return (
    <div className={`absolute inset-0 ${shown ? '' : '-z-1 [content-visibility:hidden]'}`}>
      <Activity mode={shown ? 'visible' : 'hidden'}>
        <PaneShown value={shown}>{children}</PaneShown>
      </Activity>
    </div>
  );
}
