import type { MutationKey } from '@tanstack/react-query';
import { queryClient } from '../service/query-client.ts';

/** Whether a mutation of this key still runs for the record with this id, whichever screen started it. */
export const isRunningFor = (mutationKey: MutationKey, id: unknown): boolean =>
  queryClient.isMutating({ mutationKey, predicate: ({ state }) => Object(state.variables).id === id }) > 0;
