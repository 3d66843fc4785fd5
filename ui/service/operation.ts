/**
 * Declares the service's operations, one line each in `operations/`: `export const getApiRooms = get<TeamRoom[], {
 * status?: number }>()('/api/rooms');` `export const postApiRoomsByIdJoin = post<TeamRoom, { password?: string
 * }>()('/api/rooms/{id}/join');` The first type is the response payload. It is followed by the query for a `get`, and
 * by the JSON body and the query for other methods. Add the types when an operation is first used. Without a body type,
 * no body can be sent.
 */
import type { DataTag, InfiniteData } from '@tanstack/react-query';
import { type ApiEnvelope, client, type Result, requireOk } from './client.ts';
import { settings } from './settings.ts';

type ParametersOf<Url extends string> = Url extends `${string}{${infer Name}}${infer Rest}`
  ? Name | ParametersOf<Rest>
  : never;

/** A field that is optional when all of its own fields are. */
type Field<Name extends string, T> = undefined extends T
  ? { [K in Name]?: T }
  : object extends T
    ? { [K in Name]?: T }
    : { [K in Name]: T };

type Options<Url extends string, Body, Query> = Field<'body', Body> &
  Field<'query', Query> &
  ([ParametersOf<Url>] extends [never] ? unknown : { path: Record<ParametersOf<Url>, string | number> }) & {
    headers?: Record<string, string>;
    signal?: AbortSignal;
    keepalive?: boolean;
  };

type Arguments<O> = object extends O ? [options?: O] : [options: O];

interface Operation<D, O> {
  (...options: Arguments<O>): Promise<Result<ApiEnvelope<D>>>;
  /** The operation's name, derived from its method and path. */
  readonly id: string;
}

type Verb = 'get' | 'post' | 'put' | 'patch' | 'delete';

/** `open` operations are public and are sent without the access token. */
function declare<D, O>(verb: Verb, url: string, { open = false } = {}): Operation<D, O> {
  const call = (...[options]: Arguments<O>) => client[verb]<ApiEnvelope<D>>({ url, open, ...options });
  return Object.assign(call, { id: nameOf(verb, url) });
}

/** `/api/ad-slots/{slot_code}` read with `get` is `getApiAdSlotsBySlotCode`. */
function nameOf(verb: Verb, url: string): string {
  const words = url.replaceAll('{', 'by-').split(/[^a-z0-9]+/i);
  return verb + words.map((word) => word.charAt(0).toUpperCase() + word.slice(1)).join('');
}

type Declared = { open?: true };

const sending =
  (verb: Verb) =>
  <D = unknown, Body = undefined, Query = unknown>() =>
  <Url extends string>(url: Url, declared?: Declared) =>
    declare<D, Options<Url, Body, Query>>(verb, url, declared);

export const get =
  <D = unknown, Query = unknown>() =>
  <Url extends string>(url: Url, declared?: Declared) =>
    declare<D, Options<Url, undefined, Query>>('get', url, declared);
export const post = sending('post');
export const put = sending('put');
export const patch = sending('patch');
export const del = sending('delete');

interface Given {
  body?: unknown;
  headers?: unknown;
  path?: unknown;
  query?: unknown;
}

/** A query key of the operation's name and arguments; a key with fewer arguments matches all more specific ones. */
function buildOperationQueryKey<Cached>(id: string, { body, headers, path, query }: Given = {}, infinite = false) {
  const given = Object.entries({ _infinite: infinite, body, headers, path, query }).filter(([, value]) => value);
  const key = [{ _id: id, baseUrl: settings.SERVICE_BASE_URL, ...Object.fromEntries(given) }];
  return key as unknown as DataTag<readonly [{ _id: string }], Cached>;
}

/** Throws on a refusal inside a 2xx response, which would otherwise replace good data in the cache. */
async function envelopeOf<D, O>(operation: Operation<D, O>, options: object): Promise<ApiEnvelope<D>> {
  const { data: envelope } = await operation(...([options] as unknown as Arguments<O>));
  requireOk(envelope);
  return envelope;
}

/** `invalidateQueries({ queryKey: getApiRoomsQueryKey() })` matches every room list, whatever its query. */
export const queryKeyOf =
  <D, O>({ id }: Operation<D, O>) =>
  (options?: Partial<O>) =>
    buildOperationQueryKey<ApiEnvelope<D>>(id, options);

/** `useQuery({ ...getApiRoomsOptions({ query: { status: 0 } }), staleTime: 120_000 })` gives the whole envelope. */
export const optionsOf =
  <D, O>(operation: Operation<D, O>) =>
  (...[options]: Arguments<O>) => ({
    queryKey: buildOperationQueryKey<ApiEnvelope<D>>(operation.id, options as Given),
    queryFn: ({ signal }: { signal: AbortSignal }) => envelopeOf(operation, { ...options, signal }),
  });

/** For a paginated list: the page parameter is the query's `page`. */
export const infiniteOptionsOf =
  <D, O extends { query?: unknown }>(operation: Operation<D, O>) =>
  (...[options]: Arguments<O>) => ({
    queryKey: buildOperationQueryKey<InfiniteData<ApiEnvelope<D>, number>>(operation.id, options, true),
    queryFn: ({ pageParam, signal }: { pageParam: number; signal: AbortSignal }) =>
      envelopeOf(operation, { ...options, query: { ...Object(options?.query), page: pageParam }, signal }),
  });

/** `useMutation({ ...postApiFriendRequestMutation(), onSuccess })`, then `mutate({ body })`. */
export const mutationOf =
  <D, O extends object>(operation: Operation<D, O>) =>
  (options?: Partial<O>) => ({
    mutationFn: (variables: O) => envelopeOf(operation, { ...options, ...variables }),
  });
