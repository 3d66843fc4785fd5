// The accelerator on a fake clock, from the screen's session to the acceleration process: real code, between a replaced
// library and the stand-in service. Messages and requests take time, get lost and cross each other.
import { EventEmitter } from 'node:events';
import type { Socket } from 'node:net';
import { runInThisContext } from 'node:vm';
import { app } from 'electron';
import { Hono } from 'hono';
import { vi } from 'vitest';
import {
  type Event as Announcement,
  bridgeObjects,
  type Request as Question,
  type Send,
} from '../../bridge/channels.ts';
import type { Library, Report } from '../../helper/library.ts';
import type { HelperMessage } from '../../helper/protocol.ts';
import { createApi, type Refusal } from '../../standins/service/api.ts';
import accelerator from '../../standins/service/groups/accelerator.ts';
import type { User, World } from '../../standins/service/world.ts';
import { fakeClock } from '../../ui/kit/fake-clock.ts';
import { serialLane, sleep, unlessAborted } from '../../ui/kit/flow.ts';
import type { HelperConnection } from '../../web/main/acceleration/open-helper-connection.ts';
import { openMainWindow } from './desktop-process.ts';

/**
 * Each name is the last segment of a request's path, by which `answer` looks up the faults and
 * fills the log.
 */
export const OPERATIONS = ['remain', 'start', 'stop', 'heartbeat', 'logout'] as const;
export type Operation = (typeof OPERATIONS)[number];

/**
 * The user's balance at the start; `used` is what is missing from it.
 */
const PAID_SECONDS = 1_000_000;
/**
 * A whole round trip to the service, of which each direction takes half; the library's answer to
 * `setUser` takes as long.
 */
const USUAL_MS = 20;
/** The service closes a session after this time without a heartbeat: one may get lost. */
const SWEPT_AFTER_MS = 400_000;
/**
 * Fake time until the user answers the prompt; a scenario can change it for one opening through
 * `promptMs`.
 */
const PROMPT_MS = 500;

/** Replaced for every scenario; the modules under test use it through the global timers. */
export let clock = fakeClock();
/**
 * Set by `startComputer`. The mock below looks it up at each call, so modules that are loaded once
 * still reach the helpers of the current scenario.
 */
let openHelperConnection: Helpers['open'];

// From here to the registrations the order matters: `doMock` isn't hoisted and affects later
// imports alone, so the environment, the mock and the globals must be in place before the modules
// under test are loaded dynamically.
vi.stubEnv('ZOVO_ACCELERATION', '1');
vi.doMock('../../web/main/acceleration/open-helper-connection.ts', () => ({
  openHelperConnection: () => openHelperConnection(),
}));
stubGlobals();
const { AcceleratorSdk } = await import('../../helper/accelerator-sdk.ts');
const { dispatchHelperRequest } = await import('../../helper/main.ts');
const { encodeHelperFrame, HelperFrameDecoder, validateHelperRequest } = await import('../../helper/protocol.ts');
const { registerAccelerator, stopAndDisposeAccelerator } = await import('../../web/main/acceleration/accelerator.ts');
const { registerQuitting } = await import('../../web/main/quitting.ts');
const { registerSession } = await import('../../web/main/session.ts');
const { lifecycle, shell } = await import('../../web/main/shell.ts');
// Registered once for all scenarios, since the modules and their listeners are shared;
// `startComputer` resets the state that they leave.
registerAccelerator();
registerQuitting();
registerSession();

/** Called when nothing prevents a quit; replaced for every scenario. */
let exit = () => {};
// Imitates a quit that can be prevented: listeners get a cancelable event, and `exit` runs if none
// of them has called `preventDefault`.
vi.spyOn(app, 'quit').mockImplementation(() => {
  const event = new Event('before-quit', { cancelable: true });
  app.emit('before-quit', event);
  if (!event.defaultPrevented) exit();
});

function stubGlobals(): void {
  // Taken from the real timers, so that a timeout without a delay runs even while the fake clock
  // stands still.
  const soon = setImmediate;
  // `unref` returns a timer with the same `cancel`, so a chained `setTimeout(...).unref()` can
  // still be cleared.
  const timer = (cancel: () => void) => ({ cancel, unref: () => timer(cancel) });
  // The fake clock itself lets promises settle with a timer that has no delay.
  vi.stubGlobal('setTimeout', (run: () => void, ms?: number) =>
    ms === undefined ? soon(() => soon(run)) : timer(clock.after(ms, run)),
  );
  // These functions read `clock` when they are called, not when they are installed; a new
  // scenario's clock thus takes effect without stubbing again.
  vi.stubGlobal('setInterval', (run: () => void, ms: number) => timer(clock.every(ms, run)));
  for (const name of ['clearTimeout', 'clearInterval']) {
    // Clearing an undefined timer does nothing, as with the real functions.
    vi.stubGlobal(name, (given?: { cancel(): void }) => given?.cancel());
  }
  vi.spyOn(Date, 'now').mockImplementation(() => clock.now());
  // The real signal would count real time. This one aborts on the fake clock with the same kind of
  // error, a `DOMException` named `TimeoutError`.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation((ms) => {
    const end = new AbortController();
    clock.after(ms, () => end.abort(new DOMException('Too late', 'TimeoutError')));
    return end.signal;
  });
  for (const name of ['localStorage', 'sessionStorage']) {
    // One map for each storage, created once: what a scenario stores is still there in the next
    // one.
    const items = new Map<string, string>();
    vi.stubGlobal(name, {
      getItem: (key: string) => items.get(key) ?? null,
      setItem: (key: string, value: string) => items.set(key, value),
      removeItem: (key: string) => items.delete(key),
    });
  }
  vi.stubGlobal('navigator', {});
  // Gives the page's modules global events without a DOM. The methods need their target as
  // receiver, hence `bind`.
  const page = new EventTarget();
  for (const name of ['addEventListener', 'removeEventListener', 'dispatchEvent'] as const) {
    vi.stubGlobal(name, page[name].bind(page));
  }
}

/** The service with one user, who may accelerate on several computers. */
function makeService() {
  // The balance lives in this object: `used` reads here what the accelerator's routes have
  // deducted.
  const user = { accelerator_seconds: PAID_SECONDS } as User;
  const games = [1, 2].map((id) => ({ id, name: `游戏${id}`, slug: `game${id}` }));
  const { api, routes } = createApi(new Hono());
  accelerator(api, { games } as unknown as World, undefined as never);
  let signedIn = true;
  let token = 'access';
  let lastHeartbeat = 0;
  let elsewhere = '';
  let abandoned = false;

  // Runs a route's handler directly, without HTTP. A path without a route gives undefined, and a
  // refusal is thrown to the caller.
  const call = (method: string, path: string, body: object = {}, query = new URLSearchParams()) => {
    const route = routes.find((one) => one.method === method && one.path === path);
    return route?.answer({ user: user as never, token: '', path: {}, query, body: { ...body }, origin: '' });
  };
  // Returns the open session after closing an overdue one. There is no timer: the check happens
  // when a request arrives or a test asks. With the last heartbeat at 0, the session is still open
  // at 399,999 ms and is stopped at 400,000. A session started elsewhere is exempt, as its
  // heartbeats aren't simulated.
  const openSession = (): string => {
    const open: string = Object(call('GET', '/api/accelerator/remain')).current_session;
    if (!open || open === elsewhere || clock.now() - lastHeartbeat < SWEPT_AFTER_MS) return open;
    call('POST', '/api/accelerator/stop', { session_id: open });
    abandoned = true;
    return '';
  };
  // `slow` gives the duration of the next request of that operation. The others make it fail
  // before the service sees it, after the service has handled it, or with an empty answer.
  const faults = {
    slow: new Map<Operation, number>(),
    unsent: new Set<Operation>(),
    lost: new Set<Operation>(),
    empty: new Set<Operation>(),
  };
  /** Every request, with the session that it names. */
  const requests: { operation: Operation; session?: string; at: number; failed?: boolean }[] = [];

  async function answer(method: string, url: URL, sent: string, authorization: string | null): Promise<Response> {
    const operation = url.pathname.split('/').at(-1) as Operation;
    const ms = faults.slow.get(operation) ?? USUAL_MS;
    // `delete` tells whether the fault was set and clears it at once, so it hits a single request.
    const [unsent, lost, empty] = [faults.unsent, faults.lost, faults.empty].map((fault) => fault.delete(operation));
    faults.slow.delete(operation);
    const body = sent ? JSON.parse(sent) : {};
    // A request counts as failed above one second too: a `slow` value of 1000 doesn't, 1001 does.
    const failed = unsent || lost || empty || ms > 1000;
    requests.push({ operation, session: body.session_id, at: clock.now(), failed });
    // The first half is the way to the service; everything up to the second sleep happens at the
    // moment of arrival, after 10 of the usual 20 ms.
    await sleep(ms / 2, { clock });
    // Thrown before any state changes: the service knows nothing of this request.
    if (unsent) throw new TypeError('Failed to fetch');
    // Comes before the check of the access token, as a refresh is needed just when that token has
    // expired.
    if (signedIn && url.pathname === '/api/auth/refresh') {
      return Response.json({ data: { access_token: token, refresh_token: 'refresh' } });
    }
    if (!signedIn || authorization !== `Bearer ${token}`) return Response.json({ code: 401 }, { status: 401 });
    if (operation === 'logout') signedIn = false;
    // Sweeps before the heartbeat is noted. In the other order a late heartbeat would revive a
    // session that the service should already have closed.
    openSession();
    if (operation === 'start' || operation === 'heartbeat') lastHeartbeat = clock.now();
    let response: Response;
    try {
      response = Response.json({ code: 0, data: call(method, url.pathname, body, url.searchParams) ?? null });
    } catch (error) {
      const { status, code, message } = error as Refusal;
      response = Response.json({ code, message }, { status });
    }
    // The request has taken effect, but its answer never comes; the caller gets away through its
    // abort signal.
    if (lost) await new Promise(() => {});
    await sleep(ms / 2, { clock });
    return empty ? Response.json(null) : response;
  }

  return {
    faults,
    requests,
    answer,
    openSession,
    // Ends a session on the service's side, without a request in the log.
    close: (session_id: string) => call('POST', '/api/accelerator/stop', { session_id }),
    expireToken() {
      // Requests with the former token now get a 401 until a refresh hands out the longer one.
      token += '+';
    },
    startElsewhere(game: number): string {
      // For game 2 this gives server 201 and the slug `game2`; the game must be one of the two
      // defined above.
      const body = { server_id: game * 100 + 1, game: `game${game}` };
      elsewhere = Object(call('POST', '/api/accelerator/start', body)).session_id;
      return elsewhere;
    },
    /** Whether a session was billed until the service noticed that its heartbeats had ended. */
    get abandoned() {
      return abandoned;
    },
    /** The paid seconds used so far. */
    get used() {
      // Closes an overdue session first, so that the balance is settled before it is read.
      openSession();
      return PAID_SECONDS - user.accelerator_seconds;
    },
  };
}

/** The acceleration processes, with the library that each loads. */
function makeHelpers() {
  // The state without faults, which `repair` restores. `stubborn` is a number of refused stops;
  // the flags are cleared once they have taken effect.
  const none = { silent: false, failing: false, stubborn: 0, hangs: false, declined: false, promptMs: PROMPT_MS };
  const faults = { ...none };
  let runningSince: number | undefined;
  let accelerated = 0;
  let prompts = 0;
  let kill = () => {};
  // Adds the current run to the total and marks it as ended. Without a run it adds zero, so
  // calling it twice is harmless.
  const endRun = () => {
    accelerated += clock.now() - (runningSince ?? clock.now());
    runningSince = undefined;
  };

  const loadLibrary = (report: Report): Library => ({
    init: () => 1n,
    setUser: () => void clock.after(USUAL_MS, () => report(100, '{"code":0}')),
    getNode() {},
    start() {
      endRun();
      // Identifies this run for the delayed report below.
      const since = clock.now();
      runningSince = since;
      const { silent, failing } = faults;
      Object.assign(faults, { silent: false, failing: false });
      // The run goes on and its time counts, but no result is ever reported.
      if (silent) return;
      clock.after(300, () => {
        // A stop or a newer start in the meantime makes this report obsolete.
        if (runningSince !== since) return;
        if (failing) endRun();
        report(101, failing ? '{"code":5}' : '{"code":0}');
      });
    },
    stop() {
      // With `stubborn` at 2, two calls leave 1 and 0 and throw; the third leaves -1 and ends the
      // run.
      faults.stubborn -= 1;
      if (faults.stubborn >= 0) throw new Error('忙');
      endRun();
    },
  });

  function connect(): HelperConnection {
    const sdk = new AcceleratorSdk(loadLibrary);
    const decoder = new HelperFrameDecoder();
    const lane = serialLane();
    // Belongs to this connection: once hung, it ignores all further frames, while a process opened
    // later answers again.
    let hangs = false;
    const receive = (frame: string) => {
      hangs ||= faults.hangs;
      faults.hangs = false;
      if (hangs) return;
      for (const request of decoder.push(Buffer.from(frame)).map(validateHelperRequest)) {
        const { id, action } = request;
        void lane(async () => {
          // The process may have ended between the frame's arrival and the request's turn.
          if (socket.destroyed) return;
          const answer = { type: 'response', id } as const;
          await dispatchHelperRequest(sdk, request).then(
            (data) => tell({ ...answer, ok: true, data }),
            () => tell({ ...answer, ok: false }),
          );
          // The answer takes 1 ms, so it arrives before the process ends after 2.
          if (action === 'dispose') clock.after(2, kill);
        });
      }
    };
    const socket = Object.assign(new EventEmitter(), {
      destroyed: false,
      write: (frame: string) => void clock.after(1, () => receive(frame)),
      // Serves as the process's end, whichever side causes it. The run stops at once, but the
      // other side hears `close` 1 ms later. It refers to `socket` rather than `this`, so it can
      // be handed out as `kill`.
      destroy() {
        if (socket.destroyed) return;
        socket.destroyed = true;
        endRun();
        sdk.dispose();
        clock.after(1, () => socket.emit('close'));
      },
    });
    const tell = (message: HelperMessage) => {
      const frame = Buffer.from(encodeHelperFrame(message));
      // What is still on its way when the socket is destroyed gets lost.
      clock.after(1, () => socket.destroyed || socket.emit('data', frame));
    };
    sdk.setCallbacks(
      (data) => tell({ type: 'event', event: 'result', data }),
      (data) => tell({ type: 'event', event: 'probe', data }),
      (data) => tell({ type: 'event', event: 'status', data }),
    );
    kill = socket.destroy;
    // The main process gets a decoder of its own, as the two directions are separate streams.
    return { socket: socket as unknown as Socket, decoder: new HelperFrameDecoder(), frames: [], helperPid: 1 };
  }

  return {
    faults,
    repair: () => void Object.assign(faults, none),
    // Reads the variable when called, so it hits the process connected last.
    kill: () => kill(),
    get accelerates() {
      return runningSince !== undefined;
    },
    /** The seconds accelerated so far. */
    get accelerated() {
      // Includes the run in progress: 2000 ms finished and 500 ms running give 2.5.
      return (accelerated + clock.now() - (runningSince ?? clock.now())) / 1000;
    },
    /** How often the user has answered the prompt for administrator rights. */
    get prompts() {
      return prompts;
    },
    open() {
      const { declined, promptMs } = faults;
      // The values just read apply to this opening; the next prompt is a usual one again.
      Object.assign(faults, { declined: false, promptMs: PROMPT_MS });
      const cancelled = new AbortController();
      const connected = sleep(promptMs, { clock }).then(() => {
        // Counts a declined prompt too, as the user had to answer it.
        prompts += 1;
        if (declined) throw new Error('Helper 提权启动已取消或失败');
        return connect();
      });
      return {
        connected: unlessAborted(connected, cancelled.signal),
        // Rejects the promise that the caller waits for; the prompt's own wait isn't stopped by
        // it.
        cancel: () => cancelled.abort(new Error('加速器 Helper 连接已取消')),
      };
    },
  };
}
type Helpers = ReturnType<typeof makeHelpers>;

type Channel = Send<unknown[]> | Question<unknown, unknown[]> | Announcement<unknown>;

/** The main window, whose page is this process: with the window's end, its messages and requests end too. */
async function openPage(service: ReturnType<typeof makeService>) {
  const window = await openMainWindow();
  const heard = new EventEmitter();
  let unload = () => {};
  // Stays pending for the whole scenario, so code waiting on a closed window neither continues nor
  // fails; `close` settles it.
  const unloaded = new Promise<never>((resolve) => {
    unload = resolve as () => void;
  });
  /** A destroyed window's page waits for ever. */
  const hop = async () => {
    // The window is checked again after the delay, as it may be destroyed while a message is under
    // way.
    if (!window.isDestroyed()) await sleep(1, { clock });
    return !window.isDestroyed();
  };
  // One hop there and one back. If the window ends during the second, the main process has done
  // the work, but the page never learns of it.
  const ask = async <T>(work: () => T) => {
    if (!(await hop())) return unloaded;
    const answer = await work();
    return (await hop()) ? answer : unloaded;
  };
  window.webContents.send = (name, ...payload) => void ask(() => heard.emit(name, ...payload));
  // Page and main process share one global scope here, so the code finds the stubbed globals.
  window.webContents.executeJavaScript = (code) => ask(() => runInThisContext(code));

  const method = ({ kind, name }: Channel) => {
    // Sends and questions both become calls to the main process; an event becomes a subscription
    // that returns its own unsubscribe function.
    if (kind !== 'event') return (...args: unknown[]) => ask(() => window.webContents.hear(name, ...args));
    return (listener: (payload: unknown) => void) => {
      heard.on(name, listener);
      return () => heard.off(name, listener);
    };
  };
  for (const name of ['auth', 'accelerator'] as const) {
    const methods = Object.entries(bridgeObjects[name]).map(([action, channel]) => [
      action,
      method(channel as Channel),
    ]);
    vi.stubGlobal(name, Object.fromEntries(methods));
  }
  vi.stubGlobal('fetch', async (input: Request | string, init: RequestInit = {}) => {
    // Only the pages' client passes a request object.
    if (input instanceof Request && window.isDestroyed()) return unloaded;
    const request = new Request(input, init);
    const { method, url, headers, signal } = request;
    // The service starts handling the request regardless of the signal: an abort ends the caller's
    // wait, not the request's effect.
    const answer = service.answer(method, new URL(url), await request.text(), headers.get('authorization'));
    return unlessAborted(answer, signal);
  });
  return { window, unload };
}

/** Starts a new scenario. `close` ends its processes, so that the next one finds the main process idle. */
export async function startComputer() {
  // The clock comes first, because opening the page already waits on it.
  clock = fakeClock(1_000_000_000);
  const service = makeService();
  const helpers = makeHelpers();
  openHelperConnection = helpers.open;
  const { window, unload } = await openPage(service);
  // The shell is shared by all scenarios, and a previous quit or `close` has changed these flags.
  Object.assign(shell, { quitting: false, allowClose: false });
  const computer = {
    service,
    helpers,
    window,
    quitAt: undefined as number | undefined,
    quit: () => app.quit(),
    wake: () => lifecycle.emit('resume'),
    async close() {
      const closed = stopAndDisposeAccelerator();
      // Lets the disposal's timers run out. The race then doesn't wait: a promise already settled
      // wins over `false`, while a pending one loses and leads to the error.
      await clock.pass(20_000);
      if (!(await Promise.race([closed, false]))) throw new Error('The acceleration process did not end');
      shell.allowClose = true;
      window.destroy();
      delete shell.windows.LoginWindow;
      // What still waits would otherwise block the next scenario, which shares the page's modules.
      unload();
      await clock.pass(20_000);
    },
  };
  exit = () => {
    // Keeps the time of the first exit if several quits get through.
    computer.quitAt ??= clock.now();
    window.destroy();
  };
  return computer;
}
