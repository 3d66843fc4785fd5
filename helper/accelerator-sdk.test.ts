/*
 * Drives `AcceleratorSdk` through a mocked library and fake timers, covering initialisation, a
 * start's possible endings and the pairing of requests with responses. The tests play the
 * library's part by calling `report` with a message type and a body, then look at the runtime
 * status and at `heard`, which records all three callbacks in one ordered list. Each test gets a
 * new SDK.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { Report } from './library.ts';

// Set before the dynamic import, so that the module sees it even if it reads the environment while
// loading; a static import would run first.
vi.stubEnv('ZOVO_ACCELERATION', '1');
const { AcceleratorSdk } = await import('./accelerator-sdk.ts');

const handle = 7n;
const library = { init: vi.fn(), setUser: vi.fn(), getNode: vi.fn(), start: vi.fn(), stop: vi.fn() };
const heard = vi.fn();
let sdk: InstanceType<typeof AcceleratorSdk>;
let report: (type: number, message: unknown) => Promise<void>;

beforeEach(() => {
  vi.resetAllMocks();
  vi.useFakeTimers();
  for (const output of ['log', 'warn', 'error'] as const) vi.spyOn(console, output).mockReturnValue();
  library.init.mockReturnValue(handle);
  sdk = new AcceleratorSdk((hear: Report) => {
    // Set only once the SDK calls this function. Strings go through unencoded, which lets a test
    // send invalid JSON; the awaited promise gives pending continuations a turn.
    report = async (type, message) => {
      hear(type, typeof message === 'string' ? message : JSON.stringify(message));
      await Promise.resolve();
    };
    return library;
  });
  const hears = (name: string) => (data: unknown) => heard(name, data);
  sdk.setCallbacks(hears('result'), hears('probe'), hears('status'));
  // Vitest runs a function returned from `beforeEach` as cleanup after the test.
  return () => vi.useRealTimers();
});

describe('AcceleratorSdk', () => {
  test('init is retried after a failure, and runs only once after a success', () => {
    library.init.mockReturnValueOnce(null);
    // Null fails the first call, the handle satisfies the second, and the third doesn't reach the
    // library, hence two calls.
    expect([sdk.init(), sdk.init(), sdk.init()]).toEqual([false, true, true]);
    expect(library.init).toHaveBeenCalledTimes(2);
  });

  test('a successful start runs until the 24-hour limit stops it', async () => {
    expect(() => sdk.start(3)).toThrow('SDK 未初始化');
    sdk.init();
    sdk.start(3, 12);
    expect(library.start).toHaveBeenCalledWith(handle, '{"server_id":3,"guid":"","node_id":12}');
    await report(101, { code: 0, extra: '是' });
    await report(103, { data: { node_delay: 20 } });
    vi.advanceTimersByTime(24 * 3600 * 1000);
    expect(library.stop).toHaveBeenCalledOnce();
    // Arrives after the stop and must be dropped: the expected list has no delay of 21.
    await report(103, { data: { node_delay: 21 } });
    expect(heard.mock.calls).toEqual([
      ['status', 'starting'],
      ['status', 'running'],
      ['result', { code: 0, extra: '是' }],
      ['probe', { node_delay: 20 }],
      ['status', 'idle'],
      ['result', { code: -1, msg: '加速会话已达到 24 小时上限' }],
    ]);
  });

  test('a start that times out is stopped, and its late result is dropped', async () => {
    sdk.init();
    sdk.start(3);
    vi.advanceTimersByTime(45_000);
    await report(101, { code: 0 });
    expect(sdk.getRuntimeStatus()).toBe('idle');
    expect(heard).toHaveBeenLastCalledWith('result', { code: -1, msg: '加速器启动超时' });

    // If stopping fails, the library may still be running, so the status must stay 'starting' and
    // not claim 'idle'.
    library.stop.mockImplementationOnce(() => {
      throw new Error('忙');
    });
    sdk.start(3);
    vi.advanceTimersByTime(45_000);
    expect(sdk.getRuntimeStatus()).toBe('starting');
    expect(heard).toHaveBeenLastCalledWith('result', { code: -1, msg: '加速器启动超时且停止失败：忙' });
  });

  test.each([
    ['a refusal', { code: 5, msg: '余额不足' }, { code: 5, msg: '余额不足' }],
    ['invalid JSON', '坏了', { code: -1, msg: '坏了' }],
    ['JSON that is not an object', 'null', { code: -1, msg: 'null' }],
  ])('a start that ends with %s leaves nothing running', async (_case, message, result) => {
    sdk.init();
    sdk.start(3);
    await report(101, message);
    expect([sdk.getRuntimeStatus(), heard.mock.lastCall]).toEqual(['idle', ['result', result]]);
  });

  test('a probe that arrives before the start result sets the status to running', async () => {
    sdk.init();
    sdk.start(3);
    // Data that isn't an object doesn't count as a probe. The next one does, although its loss is
    // 0.
    await report(103, { data: 0 });
    expect(sdk.getRuntimeStatus()).toBe('starting');
    await report(103, { data: { node_loss: 0 } });
    await report(101, { code: 0 });
    // No 'result' is expected: the probe has already settled the start.
    expect(heard.mock.calls.map(([name]) => name)).toEqual(['status', 'status', 'probe']);
  });

  test('each request resolves with its own response, or with an error', async () => {
    expect(await sdk.setUser('t')).toEqual({ code: -1, msg: 'SDK 未初始化' });
    sdk.init();
    const [user, nodes, second] = [sdk.setUser('t'), sdk.getNodes(3), sdk.getNodes(4, true)];
    // Refused at once, because a node list is still pending; `setUser` waits independently.
    expect(await second).toEqual({ code: -1, msg: '正在获取节点列表，请稍候' });
    const list = { code: 0, data: { nodesinfo: [{ id: 1, nodename: '上海', delay: 9 }], more: false } };
    await report(104, list);
    await report(100, 'ok');
    expect(await Promise.all([user, nodes])).toEqual([{ code: -1, msg: 'ok' }, list]);

    const late = [sdk.setUser('t'), sdk.getNodes(3)];
    vi.advanceTimersByTime(15_000);
    expect(await Promise.all(late)).toEqual([
      { code: -1, msg: '设置用户信息超时' },
      { code: -1, msg: '获取节点列表超时' },
    ]);
    // Nobody is waiting any more; an exception here would fail the test.
    await report(104, list);
  });
});
