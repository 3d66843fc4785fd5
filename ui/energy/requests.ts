import type { MutationKey } from '@tanstack/react-query';
import { withTimeOut } from '../kit/flow.ts';
import { type ApiEnvelope, requireOk } from '../service/client.ts';
import { queryClient } from '../service/query-client.ts';

/** A mutation disables its button while pending, so it needs a timeout. */
export const inTime = <T>(work: (signal: AbortSignal) => Promise<T>): Promise<T> => withTimeOut(20_000, work);

/** Waits for the refetches after a successful mutation; their failure or timeout is ignored. */
export const afterRefresh = (...reads: Promise<unknown>[]): Promise<unknown> =>
  inTime(() => Promise.all(reads)).catch(() => {});

/** Makes a query or mutation function throw on an error code inside a 2xx response. */
export const failingOnRefusal =
  <Input, D>(ask: (input: Input) => Promise<ApiEnvelope<D>>) =>
  async (input: Input): Promise<ApiEnvelope<D>> => {
    const envelope = await ask(input);
    requireOk(envelope);
    return envelope;
  };

/** Whether a mutation of this key still runs for the record with this id, whichever screen started it. */
export const isRunningFor = (mutationKey: MutationKey, id: unknown): boolean =>
  queryClient.isMutating({ mutationKey, predicate: ({ state }) => Object(state.variables).id === id }) > 0;
