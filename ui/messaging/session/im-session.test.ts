// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { fakeClock } from '../../kit/fake-clock.ts';
import { signInAs } from '../../service/session/test-sign-in.ts';
import { clearToken } from '../../service/session/tokens.ts';
import { toasts } from '../../service/window/toast-store.ts';
import { startIMDriver } from './im-driver.ts';
import { createIMSession } from './im-session.ts';
import { watchOutage } from './outage.ts';
import { type ChatInstance, EVENTS, type IMEvent } from './sdk.ts';
import { watchUserChange } from './user-change.ts';

/** Mimics the SDK: a singleton, with no second ready event for a login while signed in. */
function scriptedChat() {
  const handlers = new Map<string, Set<(event: { data: unknown }) => void>>();
  const logins: string[] = [];
  /** Scripted outcomes of the next logins; when empty, they succeed. */
  const script: (() => Promise<void>)[] = [];
  // Only `set` changes this, and it sends an event only on a real change.
  let signedIn = false;

  const tell = (event: IMEvent, data?: unknown) => {
    for (const handler of handlers.get(EVENTS[event]) ?? []) handler({ data });
  };
  const set = (next: boolean) => {
    if (next === signedIn) return;
    signedIn = next;
    tell(next ? 'SDK_READY' : 'SDK_NOT_READY');
  };
  const client = {
    on: (event: string, handler: never) => handlers.set(event, (handlers.get(event) ?? new Set()).add(handler)),
    off: (event: string, handler: never) => handlers.get(event)?.delete(handler),
    setLogLevel() {},
    isReady: () => signedIn,
    async login({ userSig }: { userSig: string }) {
      // Recorded before the scripted outcome, so refused and unfinished logins count as well.
      logins.push(userSig);
      // An entry that throws leaves the client signed out, and one that stays pending holds the
      // login open.
      await script.shift()?.();
      set(true);
    },
    async logout() {
      set(false);
    },
    async destroy() {},
  };
  // Counts the handlers still attached over all events, to show that a logout leaves none behind.
  const listening = () => [...handlers.values()].reduce((sum, { size }) => sum + size, 0);
  return { client: client as unknown as ChatInstance, logins, script, tell, set, listening };
}

/**
 * Runs the real session and driver on a scripted client, a fake clock and fake credentials. Each
 * call builds a separate world, while the tokens and toasts are shared and reset before each test.
 */
function setUp() {
  const clock = fakeClock();
  const chat = scriptedChat();
  const session = createIMSession(async () => ({ create: () => chat.client }));
  let issued = 0;
  const fetchFreshUserSig = vi.fn(async () => {
    // Numbered signatures let a test tell which credentials a login used: `sig 1`, then `sig 2`.
    issued += 1;
    return { sdk_app_id: 1, user_id: '7', user_sig: `sig ${issued}`, expire_seconds: 0 };
  });
  const credentials = {
    getCachedUserSig: () => undefined,
    clearCachedUserSig: vi.fn(),
    fetchFreshUserSig,
    // Nothing is cached here, so each attempt to connect fetches a new signature.
    ensureUserSig: async () => ({ sig: await fetchFreshUserSig(), fromCache: false }),
    // Makes every renewal check fetch, however recent the credentials are.
    shouldRefreshUserSig: () => true,
  };
  const onError = vi.fn();
  // Calling this again adds another driver on the same session, as a second screen would.
  const open = () => startIMDriver({ session, credentials, clock, onError });
  return { clock, chat, session, open, onError, fetchFreshUserSig };
}
type World = ReturnType<typeof setUp>;

const failure = (message: string, code?: number) => async () => {
  throw Object.assign(new Error(message), { code });
};

beforeEach(() => {
  localStorage.clear();
  // A driver opened without a token would not connect by itself.
  signInAs(7);
  toasts.set([]);
  for (const level of ['info', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => vi.restoreAllMocks());

/**
 * `run` starts after the first driver has signed in, and the other fields are what must hold a
 * minute after it ends. `logins` includes that first login; without `notices`, no toast may
 * appear.
 */
interface Course {
  run(world: World): Promise<void>;
  ready: boolean;
  logins: number;
  notices?: string[];
}

/**
 * Except on expiry, the client drops out before the kick-out is told. The driver has then already
 * scheduled a recovery for 500 ms later, and only the block set by `KICKED_OUT` stops it when the
 * timer fires. On expiry the client still counts as signed in, so the session has to log it out
 * before the new login.
 */
const kick = (chat: World['chat'], type: string) => {
  if (type !== 'userSigExpired') chat.set(false);
  chat.tell('KICKED_OUT', { type });
};

const courses: Record<string, Course> = {
  'three screens share one login': {
    // With the driver that each course starts with, this makes three. The later two find the
    // session ready, so `loginIM` returns without reaching the client.
    async run({ open }) {
      open();
      open();
    },
    ready: true,
    logins: 1,
  },
  'another device takes over: no automatic login follows': {
    async run({ chat, clock }) {
      kick(chat, 'multipleAccount');
      await clock.pass(5000);
      // By now the recovery timer has run out, so these events would start a new one if the block
      // did not hold.
      for (const event of ['focus', 'online']) window.dispatchEvent(new Event(event));
    },
    ready: false,
    logins: 1,
  },
  'another device took over, then a new screen opens': {
    async run({ chat, clock, open }) {
      kick(chat, 'multipleAccount');
      await clock.pass(5000);
      open();
    },
    ready: true,
    logins: 2,
  },
  'the credential expires': {
    run: async ({ chat }) => kick(chat, 'userSigExpired'),
    ready: true,
    logins: 2,
    notices: ['IM 连接已恢复'],
  },
  'the connection drops, and the SDK repairs it': {
    async run({ chat, clock }) {
      chat.set(false);
      // Shorter than the driver's 500 ms wait, so its timer finds the session ready again.
      await clock.pass(400);
      chat.set(true);
    },
    ready: true,
    logins: 1,
  },
  'the connection drops, and the SDK does not repair it': {
    run: async ({ chat }) => chat.set(false),
    ready: true,
    logins: 2,
  },
  'a logout while the connection is being recovered': {
    async run({ chat, clock, session }) {
      let connect = () => {};
      // Keeps the recovery's login pending until `connect` is called, so that the logout begins in
      // the middle of it.
      chat.script.push(() => new Promise((resolve) => (connect = resolve)));
      chat.set(false);
      await clock.pass(500);
      const logout = session.logoutIM();
      await expect(session.loginIM('7', 'sig')).rejects.toThrow('IM 正在退出登录');
      // The client now reports ready, but the logout has already raised the epoch, so the session
      // ignores the event.
      connect();
      await logout;
      expect(chat.listening()).toBe(0);
    },
    ready: false,
    logins: 2,
  },
  'a login after a logout delivers each event once': {
    async run({ chat, clock, session, open }) {
      const heard = vi.fn();
      // The subscription belongs to the session, not to the client, and so outlasts the logout.
      // The second login attaches to the same client, where doubled handlers would show as two
      // calls.
      session.onIMEvent('MESSAGE_RECEIVED', heard);
      await session.logoutIM();
      open();
      await clock.pass(0);
      chat.tell('MESSAGE_RECEIVED', []);
      expect(heard).toHaveBeenCalledTimes(1);
    },
    ready: true,
    logins: 2,
  },
};

describe('chat session', () => {
  test.each(Object.entries(courses))('%s', async (_, { run, ready, logins, notices = [] }) => {
    const world = setUp();
    const driver = world.open();
    await world.clock.pass(0);
    await run(world);
    // Long enough for any recovery still waiting, yet shorter than the ten minutes between renewal
    // checks, so no renewal mixes in.
    await world.clock.pass(60_000);
    expect(world.session.isIMReady()).toBe(ready);
    expect(world.chat.logins).toHaveLength(logins);
    expect(toasts.get().map(({ message }) => message)).toEqual(notices);
    driver.dispose();
  });

  test('a refused credential is replaced once', async () => {
    const { chat, clock, open, session } = setUp();
    // Only the first login fails. The driver replaces `sig 1` by `sig 2` within the same
    // connection attempt, so no time has to pass.
    chat.script.push(failure('expired', 70001));
    open();
    await clock.pass(0);
    expect(chat.logins).toEqual(['sig 1', 'sig 2']);
    expect(session.isIMReady()).toBe(true);
  });

  test('retries with backoff while offline, and a disposed driver leaves no timer', async () => {
    const { chat, clock, open, onError, session } = setUp();
    const at: number[] = [];
    const offline = async () => {
      at.push(clock.now());
      throw new Error('网络断开');
    };
    // Nine attempts fail, and the tenth, due at 80 seconds, succeeds because the script is empty.
    chat.script.push(...Array<typeof offline>(9).fill(offline));
    const driver = open();
    await clock.pass(1000);
    expect(toasts.get()[0]?.message).toBe('IM 连接失败：网络断开');
    expect(onError).toHaveBeenLastCalledWith('网络断开');

    // A retry is already waiting for second 2, so this event must not add an attempt at second 1.
    window.dispatchEvent(new Event('online'));
    await clock.pass(20_000);
    // Triggers are ignored while a retry is scheduled.
    window.dispatchEvent(new Event('focus'));
    await clock.pass(60_000);
    // The first connection fails at 0 and retries after 1 second. That retry is the first failure
    // counted, so the waits go on with 1, 2, 4, 8 and then 16 seconds.
    expect(at).toEqual([0, 1, 2, 4, 8, 16, 32, 48, 64].map((second) => second * 1000));
    await clock.pass(16_000);
    expect(session.isIMReady()).toBe(true);
    expect(onError).toHaveBeenLastCalledWith(undefined);

    driver.dispose();
    // Covers the repeating renewal check as well as retries.
    expect(clock.waiting).toBe(0);
  });

  test('connects by itself when the first credentials could not be fetched', async () => {
    const { clock, open, session, fetchFreshUserSig } = setUp();
    // The fetches at 0 and at 1000 ms fail, before any client exists. The third, at 2000 ms,
    // succeeds.
    fetchFreshUserSig.mockRejectedValueOnce({ status: 502 }).mockRejectedValueOnce({ status: 502 });
    const driver = open();
    await clock.pass(1500);
    // One toast after two failures: only the first connection shows one, while later retries
    // report through `onError`.
    expect([session.isIMReady(), toasts.get().length]).toEqual([false, 1]);
    await clock.pass(1000);
    expect(session.isIMReady()).toBe(true);
    driver.dispose();
  });

  test('a failed login shows a readable error, and the outage lasts until a retry succeeds', async () => {
    const { chat, clock, open, session } = setUp();
    const outage = watchOutage(session);
    chat.script.push(failure('Request timed out', 2801));
    const driver = open();
    await clock.pass(0);
    expect(toasts.get()[0]?.message).toBe('IM 连接失败：无法连接聊天服务，请检查网络');

    // The steps build on each other and must keep this order; for instance, `connecting` still
    // counts as an outage only because `disconnected` came before it.
    const steps: [step: () => unknown, isOut: boolean][] = [
      [outage.loginFailed, true],
      [driver.connect, false],
      [() => chat.tell('NET_STATE_CHANGE', { state: 'disconnected' }), true],
      [() => chat.tell('NET_STATE_CHANGE', { state: 'connecting' }), true],
      [() => chat.tell('NET_STATE_CHANGE', { state: 'connected' }), false],
      [() => kick(chat, 'multipleAccount'), true],
      [driver.connect, false],
    ];
    for (const [step, isOut] of steps) {
      await step();
      expect(outage.get()).toBe(isOut);
    }
    driver.dispose();
  });

  test('one screen’s error clears when another screen signs in', async () => {
    const { chat, clock, open, onError } = setUp();
    chat.script.push(failure('网络断开'));
    open();
    await clock.pass(0);
    open();
    await clock.pass(0);
    // Both drivers share this `onError`. The first reports its failure, then the second one's
    // login makes the session ready and each driver clears the error.
    expect(onError.mock.calls.map(([message]) => message)).toEqual(['网络断开', undefined, undefined]);
  });

  test.each([
    ['the tokens are renewed', () => signInAs(7), { main: true, chat: true }],
    ['the user signs out', clearToken, { main: true, chat: false }],
    ['another user signs in', () => signInAs(8), { main: false, chat: false }],
  ])('%s: which windows stay in the chat', async (_, change, stays) => {
    const windows = { main: undefined, chat: vi.fn() };
    for (const [kind, hide] of Object.entries(windows)) {
      // The round before may have changed or removed the user, so each window starts again as user
      // 7.
      signInAs(7);
      const { clock, open, session } = setUp();
      const reload = vi.fn();
      watchUserChange(session, reload, hide);
      const driver = open();
      await clock.pass(0);
      change();
      // Of a login only the other windows are told, and by this event.
      if (change !== clearToken) window.dispatchEvent(new Event('storage'));
      await clock.pass(0);
      const stayed = stays[kind as keyof typeof stays];
      // `kind` is compared too, so that a failure names the window. One that leaves is signed out
      // and reloaded once.
      expect([kind, session.isIMReady(), reload.mock.calls.length]).toEqual([kind, stayed, stayed ? 0 : 1]);
      if (hide) expect(hide).toHaveBeenCalledTimes(stayed ? 0 : 1);
      driver.dispose();
    }
  });

  test('credentials are renewed before they expire, without a new login', async () => {
    const { chat, clock, open, fetchFreshUserSig } = setUp();
    open();
    await clock.pass(1_200_000);
    // One fetch for the login and one at each renewal check, after 600,000 and 1,200,000 ms.
    expect(fetchFreshUserSig).toHaveBeenCalledTimes(3);
    expect(chat.logins).toHaveLength(1);
  });

  test('ready listeners run once, and at once when the session is ready', async () => {
    const { chat, clock, open, session } = setUp();
    const first = vi.fn();
    session.onIMReady(first);
    // Subscribes and unsubscribes at once, which must not disturb the listener before it.
    session.onIMReady(vi.fn())();
    open();
    await clock.pass(0);
    // Becoming ready a second time must not run `first` again.
    chat.set(false);
    chat.set(true);
    expect(first).toHaveBeenCalledTimes(1);
    const late = vi.fn();
    session.onIMReady(late);
    expect(late).toHaveBeenCalledTimes(1);
  });

  test('the network state is reported as a number', async () => {
    const { chat, clock, open, session } = setUp();
    const codes: number[] = [];
    session.onIMEvent('NET_STATE_CHANGE', ({ code }) => codes.push(code));
    open();
    await clock.pass(0);
    for (const state of ['connecting', 'connected', 'disconnected', 'odd']) chat.tell('NET_STATE_CHANGE', { state });
    // A state that isn't known, such as `odd`, still reaches the listener, as 0.
    expect(codes).toEqual([1, 2, 3, 0]);
  });
});
