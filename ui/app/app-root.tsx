import { QueryClientProvider } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { onDemand } from '../kit/on-demand.tsx';
import { useRoute, useRouter } from '../kit/router.ts';
import { useStore } from '../kit/store.ts';
import { desktop } from '../service/desktop.ts';
import { PresenceProvider } from '../service/people/presence-provider.tsx';
import { queryClient } from '../service/query-client.ts';
import { ToastHost } from '../service/toast-host.tsx';
import { hasToken } from '../service/tokens.ts';
import { VoiceProvider } from '../voice/react/voice-provider.tsx';
import { routeClass } from './route-class.ts';
import { createStartUp } from './start-up.ts';
import { keepTabInForms } from './tab-key.ts';

// No first screen waits for what surrounds it.
const AppShell = onDemand(async () => (await import('./app-shell.tsx')).AppShell);
const IMNotificationBridge = onDemand(
  async () => (await import('./feeds/im-notification-bridge.tsx')).IMNotificationBridge,
);
const VoiceOverlayBridge = onDemand(async () => (await import('./feeds/voice-overlay-bridge.tsx')).VoiceOverlayBridge);
const PlainBar = onDemand(async () => (await import('./plain-bar.tsx')).PlainBar);

/** The pages that stand in the main window without its title bar, but not without a way back. */
const BARRED_ROUTES = new Set(['/i/[code]', '/cdk', '/terms', '/privacy']);

/** The root of the page in every window. */
export function AppRoot() {
  const router = useRouter();
  const { pattern, Page } = useRoute();
  const [startUp] = useState(() => createStartUp(queryClient, router));
  const signedIn = useStore(startUp.signedIn);
  const surroundings = routeClass(pattern);

  useEffect(keepTabInForms, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page of the shell looks whether somebody is signed in.
  useEffect(() => {
    if (surroundings === 'shell') void startUp.arrive();
  }, [surroundings, pattern, startUp]);

  if (surroundings === 'bare') return <Page />;
  if (surroundings === 'shell' && !signedIn && !hasToken()) return null;
  return (
    <QueryClientProvider client={queryClient}>
      <PresenceProvider>
        <VoiceProvider>
          {surroundings !== 'chat' && (
            <>
              {/* Without a session it never connects: once the login is left it begins anew, and a call goes on. */}
              <IMNotificationBridge key={pattern === '/login' ? 'login' : 'session'} />
              <VoiceOverlayBridge />
            </>
          )}
          {surroundings === 'shell' ? (
            <AppShell>
              <Page />
            </AppShell>
          ) : desktop.ipc && BARRED_ROUTES.has(pattern) ? (
            <PlainBar>
              <Page />
            </PlainBar>
          ) : (
            <Page />
          )}
          <ToastHost />
        </VoiceProvider>
      </PresenceProvider>
    </QueryClientProvider>
  );
}
