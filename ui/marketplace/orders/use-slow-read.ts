import { hashKey, type QueryKey } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { queryClient } from '../../service/query-client.ts';

const NOTICED_MS = 400;

/** True while a fetch lasts long enough to be noticed. Unlike `isFetching`, a quick poll causes no re-render. */
export function useSlowRead(queryKey: QueryKey): boolean {
  const [slow, setSlow] = useState(false);
  const hash = hashKey(queryKey);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const ended = () => {
      clearTimeout(timer);
      timer = undefined;
      setSlow(false);
    };
    const stop = queryClient.getQueryCache().subscribe(({ type, query }) => {
      if (type !== 'updated' || query.queryHash !== hash) return;
      if (query.state.fetchStatus === 'fetching') timer ??= setTimeout(() => setSlow(true), NOTICED_MS);
      else ended();
    });
    return () => {
      stop();
      ended();
    };
  }, [hash]);
  return slow;
}
