// Zovo's web service in one process, with its state in memory.
import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { serve } from '@hono/node-server';
import { type Context, Hono } from 'hono';
import { cors } from 'hono/cors';
import { createApi, Refusal, type Route } from './api.ts';
import { groups } from './groups.ts';
import { PAGES } from './origins.ts';
import { community } from './seed/community.ts';
import { Sockets } from './sockets.ts';
import { type Fault, World } from './world.ts';

interface ServiceOptions {
  /** 0 picks a free port. */
  port?: number;
  /** Fills the new world. */
  seed?: (world: World) => void;
}

/**
 * Without the header this is an empty string, which belongs to no user.
 */
const bearer = (context: Context) => context.req.header('authorization')?.replace(/^Bearer /, '') ?? '';

/**
 * An empty body counts as an empty object, so requests without one need no special case.
 */
async function bodyOf(context: Context): Promise<Record<string, unknown>> {
  const text = await context.req.text();
  if (text === '') return {};
  try {
    const body = JSON.parse(text);
    if (typeof body === 'object' && body !== null && !Array.isArray(body)) return body;
  } catch {}
  // Reached by broken JSON and by valid JSON of another shape, such as `[1]` or `null`. `carryOut`
  // turns the refusal into a response.
  throw new Refusal('请求格式错误');
}

/** Takes the fault that a scenario has set for this route, if any. */
function takeFault(world: World, { method, path }: Route): Fault | undefined {
  // Spent faults stay in the list with `times` at 0 and are passed over, so several faults for one
  // route are used up in list order. The path is compared with the route's pattern, not with the
  // requested URL.
  const fault = world.faults.find((one) => one.method === method && one.path === path && one.times > 0);
  if (fault) fault.times -= 1;
  return fault;
}

const refuse = (context: Context, status: number, code: number, message: string) =>
  context.json({ code, message, data: null }, status as 400);

async function carryOut(world: World, route: Route, context: Context): Promise<Response> {
  const token = bearer(context);
  const user = world.sessions.userOf(token);
  // An open route goes on without a user, so its `answer` must cope with an undefined one.
  if (!user && !route.open) return refuse(context, 401, 401, '登录已失效，请重新登录');
  try {
    const url = new URL(context.req.url);
    const data = await route.answer({
      user: user as never,
      token,
      path: context.req.param(),
      query: url.searchParams,
      body: await bodyOf(context),
      origin: url.origin,
    });
    // An operation that returns nothing still sends `data: null`; an undefined value would vanish
    // from the JSON.
    return context.json({ code: 0, message: 'ok', data: data ?? null });
  } catch (error) {
    if (error instanceof Refusal) return refuse(context, error.status, error.code, error.message);
    console.error(`${route.method} ${route.path}`, error);
    return refuse(context, 500, 500, '服务器内部错误');
  }
}

async function answerWrongly(context: Context, fault: Fault, real: Response | undefined): Promise<Response> {
  // `code` falls back to `status`, which therefore has to be destructured first: a fault with only
  // status 504 also gets code 504.
  const { delay, answer, status, code = status, message = '服务器开小差了' } = fault;
  if (delay) await new Promise((resolve) => setTimeout(resolve, delay));
  if (typeof answer === 'string') return context.html(answer, status as 200);
  if (answer !== undefined)
    return context.json(status ? answer : { code: 0, message: 'ok', data: answer }, status as 200);
  if (status) return refuse(context, status, code ?? status, message);
  // The real response gets through only when it was carried out and a delay is set. A delay
  // without `carriedOut` therefore still ends in a promise that never settles.
  return real && delay ? real : new Promise<never>(() => {});
}

function answering(world: World, route: Route) {
  return async (context: Context) => {
    const fault = takeFault(world, route);
    if (!fault) return carryOut(world, route, context);
    // The operation finishes before any delay starts, so its effects are visible while the client
    // is still waiting.
    const real = fault.carriedOut ? await carryOut(world, route, context) : undefined;
    // A failed real response goes out at once, without the delay, though the fault has already
    // been used up.
    return real?.ok === false ? real : answerWrongly(context, fault, real);
  };
}

export interface Service {
  url: string;
  port: number;
  world: World;
  close(): Promise<void>;
}

export async function startService({ port = 0, seed = community }: ServiceOptions = {}): Promise<Service> {
  const world = new World();
  // Runs before the port is known, so `world.url` is still empty while seeding.
  seed(world);
  const web = new Hono();
  const sockets = new Sockets();
  // Registered ahead of the routes so that it applies to them. An origin that does not match gets
  // no permission header, and browsers may reuse a preflight answer for ten minutes.
  web.use(cors({ origin: (origin) => (PAGES.test(origin) ? origin : null), maxAge: 600 }));
  const { api, routes } = createApi(web);
  for (const build of groups) build(api, world, sockets);
  // "{" sorts after every letter, so fixed paths come before those with a parameter in the same position.
  routes.sort((a, b) => (a.path < b.path ? -1 : 1));
  for (const route of routes) {
    // Rewrites the parameter syntax for Hono: `/a/{id}` becomes `/a/:id`.
    web.on(route.method, route.path.replaceAll(/\{(\w+)\}/g, ':$1'), answering(world, route));
  }
  // Operations catch their own errors in `carryOut`; what still arrives here is answered as plain
  // text instead of the JSON envelope.
  web.onError((error, context) => {
    if (error instanceof Refusal) return context.text(error.message, error.status as 400);
    console.error(context.req.path, error);
    return context.text('服务器内部错误', 500);
  });
  web.notFound((context) => context.json({ code: 404, message: '接口不存在', data: null }, 404));

  const server = await new Promise<Server>((resolve, reject) => {
    const starting = serve({ fetch: web.fetch, port, hostname: '127.0.0.1' }, () => resolve(starting)) as Server;
    // Without this, a port already in use would leave the start waiting forever.
    starting.on('error', reject);
  });
  sockets.listen(server, (token) => world.sessions.userOf(token));
  // With port 0 the system chooses, so the actual number has to be read back from the listening
  // server.
  const taken = (server.address() as AddressInfo).port;
  world.url = `http://127.0.0.1:${taken}`;
  return {
    url: world.url,
    port: taken,
    world,
    // `server.close` calls back once all connections have ended, so they are cut first. WebSockets
    // need their own step because `closeAllConnections` does not cover upgraded connections.
    close() {
      world.close();
      sockets.close();
      server.closeAllConnections();
      return new Promise((resolve) => server.close(() => resolve()));
    },
  };
}
