/** The one way to the web service. An expired access token costs the caller nothing: one refresh, one replay. */

import { singleFlight, sleep, TimeOutError } from '../kit/flow.ts';
import { isRecord, withoutNulls } from '../kit/record.ts';
import { desktop } from './desktop.ts';
import { fetchInTime } from './fetch-in-time.ts';
import { loadPreferences } from './preferences/preferences.ts';
import { clearToken, getRefreshToken, getToken, hasToken, isRemembered, setTokens } from './session/tokens.ts';
import { settings } from './settings.ts';

/** What the service answers with. A 2xx answer may still be a refusal: see `requireOk`. */
export interface ApiEnvelope<D = unknown> {
  code: number;
  message?: string;
  data: D;
}

export interface Result<T> {
  data: T;
  request: Request;
  response: Response;
}

export interface RequestOptions {
  /** A path with its parameters in braces: `/api/rooms/{id}`. */
  url: string;
  path?: Record<string, string | number>;
  query?: object;
  body?: unknown;
  headers?: Record<string, string>;
  signal?: AbortSignal;
  /** Outlives the page. */
  keepalive?: boolean;
  /** Sent without the access token. */
  open?: boolean;
}

/**
 * Whatever isn't a 2xx answer is thrown: the service's own record (`code`, `message`) with the HTTP `status`,
 * the text of an answer that isn't JSON, the platform's error when there was no answer, or a `TimeOutError`.
 */
const send =
  (method: string) =>
  async <T>(options: RequestOptions): Promise<Result<T>> => {
    const address = addressOf(options);
    const body = options.body === undefined ? undefined : JSON.stringify(options.body);
    const headers = new Headers({ 'Content-Type': 'application/json' });
    const token = options.open ? undefined : getToken();
    if (token) headers.set('Authorization', `Bearer ${token}`);
    for (const [name, value] of Object.entries(options.headers ?? {})) headers.set(name, value);

    const { signal, keepalive } = options;
    const request = new Request(address, { method, headers, body, signal, keepalive });
    let response = await fetchInTime(request, { signal });
    if (response.status === 401 && (await handleUnauthorizedResponse(token))) {
      headers.set('Authorization', `Bearer ${getToken()}`);
      response = await fetchInTime(address, { method, headers, body, signal });
    }
    if (!response.ok) throw await failureOf(response);
    return { data: (await contentOf(response)) as T, request, response };
  };

export const client = {
  get: send('GET'),
  post: send('POST'),
  put: send('PUT'),
  patch: send('PATCH'),
  delete: send('DELETE'),
  head: send('HEAD'),
  options: send('OPTIONS'),
};

/** Lists give a pair for each element, records one for each field: `?tags=a&tags=b&range[from]=1`. */
function addressOf({ url, path = {}, query = {} }: RequestOptions): string {
  const filled = url.replace(/\{(\w+)\}/g, (_, name) => encodeURIComponent(path[name] ?? ''));
  const pairs = Object.entries(query).flatMap(([name, value]): [string, unknown][] => {
    if (Array.isArray(value)) return value.map((item) => [name, item]);
    if (value === null || typeof value !== 'object') return [[name, value]];
    return Object.entries(value).map(([field, item]) => [`${name}[${field}]`, item]);
  });
  const given = pairs.filter(([, value]) => value !== undefined && value !== null);
  const text = given.map(([name, value]) => `${name}=${encodeURIComponent(String(value))}`).join('&');
  return settings.SERVICE_BASE_URL + filled + (text && `?${text}`);
}

async function contentOf(response: Response): Promise<unknown> {
  const type = response.headers.get('Content-Type')?.split(';')[0]?.trim().toLowerCase();
  const empty = response.status === 204 || response.headers.get('Content-Length') === '0';
  if (!type) return empty ? {} : response.body;
  if (type === 'multipart/form-data') return empty ? new FormData() : response.formData();
  if (type.startsWith('text/')) return response.text();
  if (/^(application|audio|image|video)\//.test(type) && !/[/+]json$/.test(type)) return response.blob();
  const content = JSON.parse((await response.text()) || '{}');
  // The payload itself may stay null: the query cache takes that for an answer, unlike undefined.
  return isRecord(content) && content.data ? { ...content, data: withoutNulls(content.data) } : content;
}

async function failureOf(response: Response): Promise<unknown> {
  const text = await response.text();
  try {
    return attachErrorStatus(JSON.parse(text), response.status);
  } catch {
    return text || {};
  }
}

const attachErrorStatus = (failure: unknown, status: number) =>
  failure && typeof failure === 'object' ? Object.assign(failure, { status }) : failure || {};

/** False until the windows have been told that the session is lost; one notice for a row of failures. */
let refreshFailureNotified = false;

/** Answers whether there is a new token to send the refused request with. */
async function handleUnauthorizedResponse(sent: string | undefined): Promise<boolean> {
  if (isRenewed(sent) || (await refreshAccessToken())) {
    refreshFailureNotified = false;
    return hasToken();
  }
  if (!refreshFailureNotified) {
    refreshFailureNotified = true;
    // Nobody is signed in any more: back to the preferences of no user.
    loadPreferences();
    desktop.auth?.logout();
  }
  return false;
}

/** Another window may have stored a new pair since that token was read. */
const isRenewed = (token: string | undefined) => token !== undefined && hasToken() && getToken() !== token;

/**
 * The service takes each refresh token once, so the windows refresh in turns, and who comes second finds the work
 * done. A failure ends the session; a refresh that times out only fails the requests that waited for it.
 */
const refreshAccessToken = singleFlight(async () => {
  const expired = getToken();
  return inTurn(async () => {
    if (isRenewed(expired)) return true;
    const refreshToken = getRefreshToken();
    const pair = refreshToken && (await requestPair(refreshToken));
    // What another window has stored, by a refresh or a login, reaches this one with a delay that no lock waits for.
    if (!pair) await sleep(100);
    // Renewed after all, or the user has signed out or in meanwhile.
    if (getRefreshToken() !== refreshToken) return hasToken();
    if (pair) setTokens(pair.access_token, pair.refresh_token, isRemembered());
    else clearToken();
    return Boolean(pair);
  });
});

/** Locks are missing where a page isn't served securely; its windows then refresh each on its own. */
const inTurn = <T>(work: () => Promise<T>): Promise<T> =>
  navigator.locks ? navigator.locks.request('zovo:refresh', work) : work();

async function requestPair(refreshToken: string) {
  try {
    const response = await fetchInTime(`${settings.SERVICE_BASE_URL}/api/auth/refresh`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ refresh_token: refreshToken }),
    });
    const { data } = await response.json();
    const complete = [data.access_token, data.refresh_token].every((token) => token && typeof token === 'string');
    return response.ok && complete ? (data as { access_token: string; refresh_token: string }) : undefined;
  } catch (error) {
    if (error instanceof TimeOutError) throw error;
    return undefined;
  }
}

/**
 * The payload of an answer. Throws the envelope when the service refused inside a 2xx answer, and an error when
 * something else answered in its place, such as a proxy with a page of its own. An empty answer is an agreement.
 */
export function requireOk<D>(envelope: ApiEnvelope<D>): D {
  const content: unknown = envelope;
  if (content === undefined || content === null || content === '') return undefined as D;
  if (Object.getPrototypeOf(content) !== Object.prototype) throw new TypeError('The answer is no record');
  if (envelope.code) throw envelope;
  return envelope.data;
}

/** What an operation brought: `const roles = await answerOf(getApiGuildsByIdRoles({ path: { id } }));` */
export async function answerOf<D>(call: Promise<Result<ApiEnvelope<D>>>): Promise<D>;
/** With the text of the error for a service that agreed and sent nothing. */
export async function answerOf<D>(call: Promise<Result<ApiEnvelope<D>>>, missing: string): Promise<NonNullable<D>>;
export async function answerOf<D>(call: Promise<Result<ApiEnvelope<D>>>, missing?: string): Promise<D> {
  const answer = requireOk((await call).data);
  if (missing && (answer === null || answer === undefined)) throw new Error(missing);
  return answer;
}

/**
 * What a person reads of a failed call: the service's message, or that of an error thrown by our own code.
 * The platform's errors (no network, aborted) and pages of a proxy say nothing to a person.
 */
export function getErrorMessage(failure: unknown, fallback = '操作失败，请稍后重试'): string {
  if (failure instanceof Error && !['Error', 'CompanionApiError'].includes(failure.name)) return fallback;
  const message = (failure as { message?: unknown } | null | undefined)?.message;
  return typeof message === 'string' && message.trim() ? message : fallback;
}
