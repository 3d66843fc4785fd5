import { QueryClientProvider } from '@tanstack/react-query';
import { type ReactNode, useEffect } from 'react';
import { ErrorBoundary } from '../kit/error-boundary.tsx';
import { useRoute, useRouter } from '../kit/router.ts';
import { useStore } from '../kit/store.ts';
import { desktop } from '../service/desktop.ts';
import { PresenceProvider } from '../service/people/presence-provider.tsx';
import { queryClient } from '../service/query-client.ts';
import { hasToken } from '../service/session/tokens.ts';
import { ToastHost } from '../service/window/toast-host.tsx';
import { VoiceProvider } from '../voice/react/voice-provider.tsx';
import { AppShell } from './app-shell.tsx';
import { IMNotificationBridge } from './feeds/im-notification-bridge.tsx';
import { VoiceOverlayBridge } from './feeds/voice-overlay-bridge.tsx';
import { PageBoundary, WindowFrame } from './page-boundary.tsx';
import { PlainBar } from './plain-bar.tsx';
import { beginsInShell, routeClass } from './route-class.ts';
import { createStartUp } from './start-up.ts';

/** The pages that stand in the main window without its title bar, but not without a way back. */
const BARRED_ROUTES = new Set(['/i/[code]', '/cdk', '/terms', '/privacy']);

const startUp = createStartUp(queryClient);
// The main window's data is asked for before anything is drawn.
if (beginsInShell()) void startUp.begin();

/** What a page has around it, and what lives as long as the window. */
export function AppProviders({ children }: { children: ReactNode }) {
  const router = useRouter();
  const { pattern, path } = useRoute();
  const signedIn = useStore(startUp.signedIn);
  const pageClass = routeClass(pattern);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each page of the shell looks whether somebody is signed in.
  useEffect(() => {
    if (pageClass === 'shell') void startUp.arrive(router);
  }, [pageClass, pattern, router]);

  if (pageClass === 'shell' && !signedIn && !hasToken()) return null;
  return (
    <QueryClientProvider client={queryClient}>
      <PresenceProvider>
        <VoiceProvider>
          {pageClass !== 'chat' && (
            <>
              {/* Without a session it never connects: once the login is left it begins anew, and a call goes on. */}
              <ErrorBoundary resetKey={path}>
                <IMNotificationBridge key={pattern === '/login' ? 'login' : 'session'} />
              </ErrorBoundary>
              <ErrorBoundary resetKey={path}>
                <VoiceOverlayBridge />
              </ErrorBoundary>
            </>
          )}
          {pageClass === 'shell' ? (
            <PageBoundary path={path} frame={PlainBar}>
              <AppShell>{children}</AppShell>
            </PageBoundary>
          ) : desktop.ipc && BARRED_ROUTES.has(pattern) ? (
            <PlainBar>
              <PageBoundary path={path}>{children}</PageBoundary>
            </PlainBar>
          ) : (
            <PageBoundary path={path} frame={WindowFrame}>
              {children}
            </PageBoundary>
          )}
          <ToastHost />
        </VoiceProvider>
      </PresenceProvider>
    </QueryClientProvider>
  );
}
