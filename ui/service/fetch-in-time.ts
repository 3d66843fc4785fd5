import { withTimeOut } from '../kit/flow.ts';

export const READ_WITHIN_MS = 15_000;
/** A write that times out may still be applied, so writes get a longer timeout. */
const CHANGE_WITHIN_MS = 30_000;

/**
 * `fetch` with a timeout: returns a response whose body has fully arrived, or throws a `TimeOutError`. The request is
 * then aborted, which frees one of the page's few connections to the host.
 */
export function fetchInTime(input: Request | string, init: RequestInit = {}, limit?: number): Promise<Response> {
  const method = init.method ?? (typeof input === 'string' ? 'GET' : input.method);
  return withTimeOut(limit ?? (method === 'GET' ? READ_WITHIN_MS : CHANGE_WITHIN_MS), async (late) => {
    const response = await fetch(input, { ...init, signal: init.signal ? AbortSignal.any([init.signal, late]) : late });
    const body = await response.arrayBuffer();
    // A status such as 204 allows no body, not even an empty one.
    return new Response(body.byteLength > 0 ? body : null, response);
  });
}
