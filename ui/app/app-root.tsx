import { useEffect, useState } from 'react';
import { useRoute } from '../kit/router.ts';
import { AppProviders } from './lazy-providers.ts';
import { routeClass } from './route-class.ts';
import { keepTabInForms } from './tab-key.ts';

/** The root of the page in every window. */
export function AppRoot() {
  const { pattern, Page } = useRoute();
  const [settled, setSettled] = useState(false);
  useEffect(keepTabInForms, []);
  useEffect(() => {
    // An idle moment may come before the first frame, which would then wait for all that code.
    const waiting = setTimeout(() => setSettled(true), 500);
    return () => clearTimeout(waiting);
  }, []);

  if (routeClass(pattern) === 'bare') return <Page />;
  // The login stands beside the providers: it is drawn first, and needs nothing of them.
  const login = pattern === '/login';
  return (
    <>
      {login && <Page />}
      {(!login || settled) && <AppProviders>{!login && <Page />}</AppProviders>}
    </>
  );
}
