import { useEffect } from 'react';
import { useRoute } from '../kit/router.ts';
import { desktop } from '../service/desktop.ts';

export function AppRoot() {
  const { pattern, Page } = useRoute();
  useEffect(() => {
    if (pattern !== '/discover') return;
    desktop.startup?.ready();
    return desktop.windowControl?.onCloseRequested(() => desktop.windowControl?.quit());
  }, [pattern]);
  return <Page />;
}
