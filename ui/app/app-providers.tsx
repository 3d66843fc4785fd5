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
import { ChatWindow } from './chat-window.tsx';
import { IMNotificationBridge } from './feeds/im-notification-bridge.tsx';
import { VoiceOverlayBridge } from './feeds/voice-overlay-bridge.tsx';
import { PageBoundary, WindowFrame } from './page-boundary.tsx';
import { PlainBar } from './plain-bar.tsx';
import { beginsInShell, routeClass } from './route-class.ts';
import { createStartUp } from './start-up.ts';

/** Routes shown in the main window with a plain back bar instead of the title bar. */
const BARRED_ROUTES = new Set(['/i/[code]', '/cdk', '/terms', '/privacy']);

const startUp = createStartUp(queryClient);
// Start fetching the main window's data before the first render.
if (beginsInShell()) void startUp.begin();

/** The providers and layout around a page, and the services that live as long as the window. */
export function AppProviders({ children }: { children: ReactNode }) {
  const router = useRouter();
  const { pattern, path } = useRoute();
  const signedIn = useStore(startUp.signedIn);
  const pageClass = routeClass(pattern);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the session is checked on every shell page.
  useEffect(() => {
    if (pageClass === 'shell') void startUp.arrive(router);
  }, [pageClass, pattern, router]);

  if (pageClass === 'shell' && !signedIn && !hasToken()) return null;
  const provided = (
    <QueryClientProvider client={queryClient}>
      <PresenceProvider>
        <VoiceProvider>
          {pageClass !== 'chat' && (
            <>
              {/* It can't connect without a session, so remount it after the login; a running call is unaffected. */}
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
  return pageClass === 'chat' ? <ChatWindow>{provided}</ChatWindow> : provided;
}
