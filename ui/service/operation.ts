/**
 * How the service's operations are declared, one line each in `operations/`:
 * `export const getApiRooms = get<TeamRoom[], { status?: number }>()('/api/rooms');`
 * `export const postApiRoomsByIdJoin = post<TeamRoom, { password?: string }>()('/api/rooms/{id}/join');`
 * The first type is the answer's payload, then what is sent: the query of a `get`; the JSON body, then the query of the
 * others. The screen that first calls an operation fills in its types. Without a body type nothing may be sent along.
 */
import type { DataTag, InfiniteData } from '@tanstack/react-query';
import { type ApiEnvelope, client, type Result } from './client.ts';
import { settings } from './settings.ts';

type ParametersOf<Url extends string> = Url extends `${string}{${infer Name}}${infer Rest}`
  ? Name | ParametersOf<Rest>
  : never;

/** A field that may be left out when all in it may. */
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

export interface Operation<D, O> {
  (...options: Arguments<O>): Promise<Result<ApiEnvelope<D>>>;
  /** Its name, which follows from method and path. */
  readonly id: string;
}

type Verb = 'get' | 'post' | 'put' | 'patch' | 'delete';

/** `open` operations are for everybody and are sent without the access token. */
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

/** The operation's name and what it was called with; a key with less in it matches all that have more. */
function buildOperationQueryKey<Cached>(id: string, { body, headers, path, query }: Given = {}, infinite = false) {
  const given = Object.entries({ _infinite: infinite, body, headers, path, query }).filter(([, value]) => value);
  const key = [{ _id: id, baseUrl: settings.SERVICE_BASE_URL, ...Object.fromEntries(given) }];
  return key as unknown as DataTag<readonly [{ _id: string }], Cached>;
}

const envelopeOf = async <D, O>(operation: Operation<D, O>, options: object): Promise<ApiEnvelope<D>> =>
  (await operation(...([options] as unknown as Arguments<O>))).data;

/** `invalidateQueries({ queryKey: getApiRoomsQueryKey() })` reaches every list of rooms, whatever its query. */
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

/** For a list that comes in pages: the page parameter is the query's `page`. */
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
