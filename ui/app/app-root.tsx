import { useEffect, useState } from 'react';
import { ErrorBoundary } from '../kit/error-boundary.tsx';
import { useTimeout } from '../kit/hooks/use-timeout.ts';
import { useRoute } from '../kit/router.ts';
import { AppProviders } from './lazy-providers.ts';
import { PageBoundary, WindowFrame } from './page-boundary.tsx';
import { routeClass } from './route-class.ts';
import { clearStrayCarets } from './stray-caret.ts';
import { keepTabInForms } from './tab-key.ts';

/** These windows float over other programs, where an error notice would be in the way. */
const FLOATING_ROUTES = new Set(['/tray-notification', '/voice-overlay']);

/** The root of the page in every window. */
export function AppRoot() {
  const { pattern, path, Page } = useRoute();
  const [settled, setSettled] = useState(false);
  useEffect(keepTabInForms, []);
  useEffect(clearStrayCarets, []);
  // An idle callback can fire before the first frame, which would then wait for the lazy code.
  useTimeout(() => setSettled(true), 500);

  if (FLOATING_ROUTES.has(pattern)) {
    return (
      <ErrorBoundary resetKey={path}>
        <Page />
      </ErrorBoundary>
    );
  }
  const bare = routeClass(pattern) === 'bare';
  // The login renders outside the providers: it is shown first and doesn't need them.
  const login = pattern === '/login';
  return (
    <PageBoundary path={path} frame={WindowFrame}>
      {(bare || login) && <Page />}
      {!bare && (!login || settled) && <AppProviders>{!login && <Page />}</AppProviders>}
    </PageBoundary>
  );
}
