/** Companions: people who play along for money. Their part of the service fails in one way, with a text for people. */
import { queryOptions } from '@tanstack/react-query';
import { asNumber, asText } from '../../kit/record.ts';
import { type ApiEnvelope, client, getErrorMessage, type Result } from '../client.ts';

export type CompanionPresenceState = 'accepting' | 'away' | 'resting';

/** As the service sends it. */
export interface CompanionProfile {
  id: number;
  user_id: number;
  /** 0 under review, 1 approved, 2 rejected. */
  status: number;
  /** Takes orders now. */
  online?: boolean;
  presence_state?: CompanionPresenceState;
  nickname?: string;
  /** An object key. */
  avatar?: string;
  gender?: string;
  description?: string;
  rank?: string;
  service_type?: string;
  /** Ids or names, joined by commas: see `companionGameIds`. */
  game?: string;
  /** Of the last seven days. */
  recent_views?: number;
  total_orders?: number;
}

/** Its `name` stays "Error": any other is for `getErrorMessage` one of the platform's, which says nothing to a person. */
export class CompanionApiError extends Error {
  /** The service's number for what went wrong, when it answered. */
  code?: number;
  /** Of the HTTP answer, when that wasn't a 2xx one. */
  status?: number;
}

function toCompanionApiError(failure: unknown, fallback: string): CompanionApiError {
  if (failure instanceof CompanionApiError) return failure;
  const given = Object(failure);
  const nested = Object(given.data);
  const error = new CompanionApiError(asText(given.message) ?? asText(nested.message) ?? fallback);
  error.code = asNumber(given.code) ?? asNumber(nested.code);
  error.status = asNumber(given.status);
  return error;
}

async function payload<T>(call: Promise<Result<ApiEnvelope<T>>>, fallback: string): Promise<T> {
  try {
    const { data: envelope } = await call;
    if (envelope?.code !== 0) throw envelope;
    return envelope.data;
  } catch (failure) {
    throw toCompanionApiError(failure, fallback);
  }
}

/** `const companion = await companionGet<CompanionProfile>('/api/coaches/7');` */
export const companionGet = <T>(url: string, signal?: AbortSignal): Promise<T> =>
  payload(client.get<ApiEnvelope<T>>({ url, signal }), '读取数据失败');

export const companionPost = <T = unknown>(url: string, body?: unknown): Promise<T> =>
  payload(client.post<ApiEnvelope<T>>({ url, body }), '操作失败');

/** The signed-in user's own profile, of which most have none. It may still be that of who was signed in before. */
export const coachProfileQuery = queryOptions({
  queryKey: ['coach-profile'],
  queryFn: ({ signal }) => companionGet<CompanionProfile>('/api/coach/profile', signal),
  retry: false,
  meta: { silent: true },
});

/** What a person reads of a failed call of the marketplace. */
export const companionError = (error: unknown): string => getErrorMessage(error);
