// Registers a group of operations with the service: paths as in the catalogue, responses as plain values.
import type { Hono } from 'hono';
import type { Sockets } from './sockets.ts';
import type { User, World } from './world.ts';

type Names<Path extends string> = Path extends `${string}{${infer Name}}${infer Rest}` ? Name | Names<Rest> : never;

export interface Call<Path extends string, Caller> {
  user: Caller;
  /** The access token that came with the request. */
  token: string;
  path: Record<Names<Path>, string>;
  query: URLSearchParams;
  body: Record<string, unknown>;
  /** The address under which the caller reached this service. */
  origin: string;
}

type Answer<Path extends string, Caller> = (call: Call<Path, Caller>) => unknown;
type Verb<Caller> = <Path extends string>(path: Path, answer: Answer<Path, Caller>) => void;

export interface Route {
  method: string;
  path: string;
  /** Whether the route accepts callers without a token. */
  open: boolean;
  answer: (call: Call<string, never>) => unknown;
}

/** A request that the service understood and rejected; `code` goes into the response envelope. */
export class Refusal extends Error {
  readonly status: number;
  readonly code: number;

  constructor(message: string, { status = 400, code = status }: { status?: number; code?: number } = {}) {
    super(message);
    this.status = status;
    this.code = code;
  }
}

const methods = ['get', 'post', 'put', 'patch', 'delete'] as const;
type Verbs<Caller> = Record<(typeof methods)[number], Verb<Caller>>;

export interface Api extends Verbs<User> {
  /** Operations that also accept callers without a token. */
  open: Verbs<User | undefined>;
  /** Pages and files outside the operations. */
  web: Hono;
}

export function createApi(web: Hono): { api: Api; routes: Route[] } {
  const routes: Route[] = [];
  const verbs = (open: boolean) =>
    Object.fromEntries(
      methods.map((method) => [
        method,
        (path: string, answer: Route['answer']) => routes.push({ method: method.toUpperCase(), path, open, answer }),
      ]),
    );
  return { api: { ...verbs(false), open: verbs(true), web } as unknown as Api, routes };
}

export type Group = (api: Api, world: World, sockets: Sockets) => void;

/** `export default group((api, world) => { api.get('/api/rooms', () => …) })`, listed in `groups.ts`. */
export const group = (build: Group): Group => build;
