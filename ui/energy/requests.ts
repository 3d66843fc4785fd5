import type { MutationKey } from '@tanstack/react-query';
import { withTimeOut } from '../kit/flow.ts';
import { queryClient } from '../service/query-client.ts';

/** A mutation disables its button while pending, so it needs a timeout. */
export const inTime = <T>(work: (signal: AbortSignal) => Promise<T>): Promise<T> => withTimeOut(20_000, work);

/** Waits for the refetches after a successful mutation; their failure or timeout is ignored. */
export const afterRefresh = (...reads: Promise<unknown>[]): Promise<unknown> =>
  inTime(() => Promise.all(reads)).catch(() => {});

/** Whether a mutation of this key still runs for the record with this id, whichever screen started it. */
export const isRunningFor = (mutationKey: MutationKey, id: unknown): boolean =>
  queryClient.isMutating({ mutationKey, predicate: ({ state }) => Object(state.variables).id === id }) > 0;
