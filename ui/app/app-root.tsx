import { useEffect, useState } from 'react';
import { onDemand } from '../kit/on-demand.tsx';
import { useRoute } from '../kit/router.ts';
import { routeClass } from './route-class.ts';
import { keepTabInForms } from './tab-key.ts';

export const Surroundings = onDemand(async () => (await import('./surroundings.tsx')).Surroundings);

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
  // The login stands beside its surroundings: it is drawn first, and needs nothing of them.
  const login = pattern === '/login';
  return (
    <>
      {login && <Page />}
      {(!login || settled) && <Surroundings>{!login && <Page />}</Surroundings>}
    </>
  );
}
