/*
 * Checks how the client of the acceleration process copes with refusals, silence and lost
 * connections. `connect` plays the process: it decodes each frame that the client writes and
 * replies from `answers`, which a test changes to provoke a failure. Each new connection replaces
 * `socket`, so a test can cut the current one, while `heard` and `warn` record what the client
 * reports.
 */
import { EventEmitter } from 'node:events';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { encodeHelperFrame, HelperFrameDecoder, type HelperMessage } from '../../../helper/protocol.ts';
import { shell } from '../shell.ts';

vi.stubEnv('ZOVO_ACCELERATION', '1');
// `doMock` isn't hoisted and affects only later imports, hence the dynamic import of the client
// below.
vi.doMock('./open-helper-connection.ts', () => ({
  openHelperConnection: () => ({ connected: Promise.resolve(connect()), cancel() {} }),
}));
const { AccHelperClient } = await import('./client.ts');

/** What the acceleration process answers to each action: data, or an error for its message. Others stay unanswered. */
let answers: Record<string, unknown>;
let frames: unknown[];
let socket: ReturnType<typeof connect>['socket'];

function connect() {
  const decoder = new HelperFrameDecoder();
  const own = Object.assign(new EventEmitter(), {
    destroyed: false,
    write(frame: string) {
      const [{ id, action }] = decoder.push(Buffer.from(frame)) as [{ id: string; action: string }];
      // A null answer, as for `dispose`, is still sent; only a missing key leaves the request
      // open.
      if (!(action in answers)) return;
      const data = answers[action];
      // An `Error` fails the request itself, whereas `{ ok: false }` as data is a successful
      // response that reports a refused stop.
      if (data instanceof Error) own.tell({ type: 'response', id, ok: false, error: data.message });
      else own.tell({ type: 'response', id, ok: true, data });
    },
    tell: (message: HelperMessage) => queueMicrotask(() => own.emit('data', Buffer.from(encodeHelperFrame(message)))),
    // Uses `own` instead of `this`, so that a test can pass the function on unbound. "close"
    // follows later, so `destroyed` is already true when its listeners run.
    destroy() {
      own.destroyed = true;
      setImmediate(() => own.emit('close'));
    },
  });
  socket = own;
  return { socket: own, decoder: new HelperFrameDecoder(), frames, helperPid: 1 };
}

const heard = vi.fn();
const warn = vi.spyOn(console, 'warn').mockReturnValue();
for (const level of ['log', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
beforeEach(async () => {
  // This comes before the mocks are cleared, or a late "close" could be counted in the next test.
  await new Promise(setImmediate); // the last test's connection has closed
  for (const mock of [heard, warn]) mock.mockClear();
  answers = { init: true, stop: { ok: true }, dispose: null, start: null };
  frames = [];
});

async function connectClient({ running = false } = {}) {
  const client = new AccHelperClient();
  client.setCallbacks(heard, heard, () => {});
  await client.init();
  if (running) client.start(3);
  return client;
}
type Client = Awaited<ReturnType<typeof connectClient>>;
/**
 * Turns a rejection into its message, so that a table row can expect either a value or an error
 * text.
 */
const outcome = (promise: Promise<unknown>) => promise.catch((error: Error) => error.message);

test('an orderly end forgets the session, is not reported as a loss, and leaves nothing to stop', async () => {
  const client = await connectClient({ running: true });
  client.setSession('s1', 'grant', 3);
  await client.dispose();
  expect(await client.stop()).toEqual({ ok: true });
  // Lets "close" arrive first, since a wrongly reported loss could show up only then.
  await new Promise(setImmediate);
  expect([client.hasSession(), client.getRuntimeStatus(), socket.destroyed]).toEqual([false, 'idle', true]);
  expect([heard.mock.calls, warn.mock.calls]).toEqual([[], []]);
});

test('a process that has ended for a quit is not started again', async () => {
  const client = await connectClient();
  await client.dispose();
  shell.quitting = true;
  onTestFinished(() => {
    shell.quitting = false;
  });
  expect(await client.setUser('token')).toEqual({ code: -1, msg: '加速器 Helper 未连接' });
});

test.each<[string, object, (client: Client) => Promise<unknown>, unknown]>([
  [
    'a stop by a library that is not initialised',
    { init: false },
    (client) => client.stop(),
    { ok: false, error: '加速器 SDK 初始化失败，无法确认停止' },
  ],
  ['a refused end', { dispose: new Error('忙') }, (client) => client.dispose(), 'Helper 退出确认失败：忙'],
  ['a refused stop', { stop: { ok: false, error: '忙' } }, (client) => client.dispose(), 'dispose 前停止失败：忙'],
  [
    'a lost process',
    {},
    (client) => {
      // The request has no entry in `answers`, so it is still open when the connection closes.
      setImmediate(socket.destroy);
      return client.setUser('token');
    },
    { code: -1, msg: '加速器 Helper 已断开' },
  ],
  [
    'a connection that breaks at once',
    {},
    (client) => {
      socket.destroy();
      // Read when a connection is made, so it can reach only one opened after this socket was
      // destroyed.
      frames = ['no message'];
      return client.setUser('token');
    },
    { code: -1, msg: '加速器 Helper 未连接' },
  ],
])('%s is reported', async (_, given, ask, expected) => {
  const client = await connectClient({ running: true });
  // Changed only after `init` has succeeded with the default answers.
  Object.assign(answers, given);
  expect(await outcome(ask(client))).toEqual(expected);
});

test('the loss of an idle process is no failed run', async () => {
  await connectClient();
  socket.destroy();
  await new Promise(setImmediate);
  expect([heard.mock.calls, warn.mock.calls]).toEqual([[], [['[AccHelper] Helper 连接已关闭']]]);
});

test.each<[string, boolean, (client: Client) => Promise<unknown>, boolean]>([
  ['kept if it may only be busy, and accelerates', true, (client) => client.refreshRuntimeStatus(), false],
  ['left if it accelerates nothing', false, (client) => client.refreshRuntimeStatus(), true],
  ['left at a start', false, (client) => client.init(), true],
  ['left at a stop', true, (client) => client.stop(), true],
])('a process that does not answer is %s', async (_, isRunning, ask, left) => {
  const client = await connectClient({ running: isRunning });
  // `setImmediate` stays real, because the socket's "close" depends on it.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  answers = {};
  // Not awaited yet: without answers the call can end only once the fake clock has passed the
  // client's time limit.
  const asked = ask(client);
  await vi.advanceTimersByTimeAsync(15_000);
  await asked;
  expect(socket.destroyed).toBe(left);
});
