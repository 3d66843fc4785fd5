/** The window's one cache of what the service knows, and the one place that tells of failures nobody else reports. */
import { MutationCache, QueryCache, QueryClient } from '@tanstack/react-query';
import { getErrorMessage } from './client.ts';
import { toast } from './toasts.ts';

declare module '@tanstack/react-query' {
  interface Register {
    queryMeta: { silent?: boolean };
    mutationMeta: { silent?: boolean };
  }
}

const report = (error: unknown) => toast('error', getErrorMessage(error));

export const queryClient = new QueryClient({
  queryCache: new QueryCache({
    onError(error, { meta, state }) {
      // A screen that still has its data needs no notice, and a query that is asked again and again only the first.
      if (!meta?.silent && state.data === undefined && state.errorUpdateCount === 1) report(error);
    },
  }),
  mutationCache: new MutationCache({
    onError(error, _variables, _context, mutation) {
      if (!mutation.meta?.silent) report(error);
    },
  }),
  defaultOptions: {
    queries: {
      // Screens stay mounted while hidden, and what they show stays with them.
      gcTime: 24 * 60 * 60_000,
      // A refusal stays one; a failure on the way may pass.
      retry: (failures, error) => failures < 2 && !(Number((error as { status?: number }).status) < 500),
      // The engine's word on being offline is often wrong beside an accelerator's network adapter: try at least once.
      networkMode: 'offlineFirst',
    },
    // What the user asked for happens now or fails; it isn't sent later, when the network returns.
    mutations: { networkMode: 'always' },
  },
});
