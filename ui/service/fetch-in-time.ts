import { withTimeOut } from '../kit/flow.ts';

const READ_WITHIN_MS = 15_000;
/** A change that is given up may still be carried out, so it gets longer. */
const CHANGE_WITHIN_MS = 30_000;

/**
 * `fetch` whose wait always ends: it gives a response whose body has arrived whole, or throws a `TimeOutError`.
 * The request is then aborted, which frees one of the few connections that a page may have to a host.
 */
export function fetchInTime(input: Request | string, init: RequestInit = {}, limit?: number): Promise<Response> {
  const method = init.method ?? (typeof input === 'string' ? 'GET' : input.method);
  return withTimeOut(limit ?? (method === 'GET' ? READ_WITHIN_MS : CHANGE_WITHIN_MS), async (late) => {
    const response = await fetch(input, { ...init, signal: init.signal ? AbortSignal.any([init.signal, late]) : late });
    await response.clone().arrayBuffer();
    return response;
  });
}
