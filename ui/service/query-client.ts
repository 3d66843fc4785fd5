/** The window's one cache of what the service knows, and the one place that tells of failures nobody else reports. */
import { MutationCache, QueryCache, QueryClient, type QueryExecuteOptions, type QueryKey } from '@tanstack/react-query';
import { TimeOutError } from '../kit/flow.ts';
import { getErrorMessage } from './client.ts';
import { toast } from './window/toast-store.ts';

declare module '@tanstack/react-query' {
  interface Register {
    queryMeta: { silent?: boolean };
    mutationMeta: { silent?: boolean };
  }
}

const report = (error: unknown) => toast('error', getErrorMessage(error));

/** Those whose failure has been told: a query that is asked again and again says it only once. */
const told = new WeakSet<object>();

/** Those that are being loaded ahead. A mark in `meta` would be lost as soon as a screen reads the same entry. */
const loadingAhead = new WeakSet<object>();

/** A refusal stays one, also inside a 2xx answer, which has no status of its own; a failure on the way may pass. */
function mayPass(error: unknown): boolean {
  // The user has waited long enough for this one.
  if (error instanceof TimeOutError) return false;
  const { status, code } = Object(error);
  return status === undefined ? code === undefined : status >= 500;
}

export const queryClient = new QueryClient({
  queryCache: new QueryCache({
    onSuccess: (_data, query) => told.delete(query),
    onError(error, query) {
      // A screen that still has its data needs no notice.
      if (query.meta?.silent || query.state.data !== undefined || told.has(query) || loadingAhead.has(query)) return;
      told.add(query);
      report(error);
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
      retry: (failures, error) => failures < 2 && mayPass(error),
      // The engine's word on being offline is often wrong beside an accelerator's network adapter: try at least once.
      networkMode: 'offlineFirst',
    },
    // What the user asked for happens now or fails; it isn't sent later, when the network returns.
    mutations: { networkMode: 'always' },
  },
});

/** One quiet attempt. When it fails, the screens that have joined it meanwhile load in their usual way. */
export async function loadAhead<T, Key extends QueryKey>(
  cache: QueryClient,
  options: QueryExecuteOptions<T, Error, T, T, Key>,
): Promise<void> {
  const loading = cache.query({ ...options, retry: false });
  const query = cache.getQueryCache().find({ queryKey: options.queryKey });
  if (query) loadingAhead.add(query);
  const failed = await loading.then(
    () => false,
    () => true,
  );
  if (query) loadingAhead.delete(query);
  if (failed) void query?.observers.find((observer) => observer.options.enabled !== false)?.refetch();
}
