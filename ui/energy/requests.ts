import type { MutationKey } from '@tanstack/react-query';
import { withTimeOut } from '../kit/flow.ts';
import { type ApiEnvelope, requireOk } from '../service/client.ts';
import { queryClient } from '../service/query-client.ts';

/** A change blocks its button while it runs, so one that is never answered has to fail. */
export const inTime = <T>(work: (signal: AbortSignal) => Promise<T>): Promise<T> => withTimeOut(20_000, work);

/** Waits for the reads that follow an accepted change, which stands however long they take. */
export const afterRefresh = (...reads: Promise<unknown>[]): Promise<unknown> =>
  inTime(() => Promise.all(reads)).catch(() => {});

/** Makes a query or mutation function fail on a refusal inside a 2xx answer. */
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
