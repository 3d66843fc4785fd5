/*
 * Runs the accelerator session against a simulated desktop process and service, on a clock that
 * moves only when a test passes time. `machine` keeps what outlives a screen: native status, paid
 * sessions, the command lane and the log of calls. `open` puts a new screen on it, and `run` also
 * starts an acceleration and empties the log. Most expectations concern the order in `calls`: a
 * session is settled after its run has stopped, and a new run starts after the old one has ended.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import type { AcceleratorRuntimeStatus, AcceleratorStopResult, AccResult } from '../../../bridge/payloads.ts';
import { fakeClock } from '../../kit/fake-clock.ts';
import { serialLane, sleep } from '../../kit/flow.ts';
import type { AcceleratorRemain } from '../../service/accelerator.ts';
import { sessionEnd } from '../../service/session/session-end.ts';
import { createGameSelection } from '../games/game-selection.ts';
import { type AcceleratorBridge, AcceleratorSession } from './accelerator-session.ts';
import { createPaidSessions } from './paid-sessions.ts';

beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});

/** A fake desktop process and service that outlive the screens opened on them; `calls` logs their mutations. */
function machine(seconds = 7200) {
  const clock = fakeClock(1_000_000);
  // One lane for all screens, so a command from a later screen queues behind those of an earlier
  // one.
  const lane = serialLane();
  const calls: string[] = [];
  const toasts: string[] = [];
  // What the tests turn: `refusals` is how many stops will still fail, `grants` numbers the
  // sessions, and `remain` is what the service reports.
  const state = {
    native: 'idle' as AcceleratorRuntimeStatus,
    refusals: 0,
    grants: 0,
    remain: { remain_seconds: seconds } as AcceleratorRemain,
  };
  // A small event source; `on` returns the function that unsubscribes.
  const events = <T>() => {
    const listeners = new Set<(value: T) => void>();
    return {
      on(listener: (value: T) => void) {
        listeners.add(listener);
        return () => listeners.delete(listener);
      },
      tell(value: T) {
        for (const listener of listeners) listener(value);
      },
    };
  };
  const [results, statuses] = [events<AccResult>(), events<AcceleratorRuntimeStatus>()];
  const becomes = (status: AcceleratorRuntimeStatus) => {
    // Stored before the listeners are told, so one that asks for the status in response gets the
    // new one.
    state.native = status;
    statuses.tell(status);
  };
  const bridge = {
    init: vi.fn(async () => true),
    setUser: vi.fn(async (): Promise<AccResult> => ({ code: 0 })),
    setSession() {},
    start(region: number, node: number) {
      calls.push(`start ${region}/${node}`);
      becomes('starting');
      // The call itself returns at once and success follows a second later, so tests can act in
      // between.
      clock.after(1000, () => {
        // A run that was stopped or has failed in the meantime must not report success. Otherwise
        // the result comes before the status.
        if (state.native !== 'starting') return;
        results.tell({ code: 0 });
        becomes('running');
      });
    },
    async stop(): Promise<AcceleratorStopResult> {
      calls.push('stop');
      // With 2 refusals, the first two stops fail and the third succeeds. A refused stop is in
      // `calls` too, because it is logged before this check.
      if (state.refusals-- > 0) return { ok: false, error: '忙' };
      becomes('idle');
      return { ok: true };
    },
    getStatus: async () => state.native,
    onResult: results.on,
    onStatusChange: statuses.on,
    onProbe: () => () => {},
  };
  const service = {
    games: async () => [1, 2].map((game_id) => ({ game_id, name: `游戏${game_id}`, game_en: `game${game_id}` })),
    // The ids carry the game: game 2 has the regions 21 and 22, so an entry such as "start 22/0"
    // identifies both.
    servers: async (game: number) => [1, 2].map((place) => ({ id: game * 10 + place, game_en: `game${game}` })),
    remain: vi.fn(async (): Promise<AcceleratorRemain | undefined> => ({ ...state.remain })),
    token: async () => 'token',
    start: vi.fn(async ({ id, game_en }) => {
      const sessionId = `s${++state.grants}`;
      const current_start_time = new Date(clock.now()).toISOString();
      // The service now reports the session with its game, region and start time, which is what a
      // screen opened later has to restore the run from.
      Object.assign(state.remain, {
        current_session: sessionId,
        current_game: game_en,
        current_server_id: id,
        current_start_time,
      });
      return { token: 'grant', sessionId };
    }),
    async settle(id: string) {
      calls.push(`settle ${id}`);
      state.remain.current_session = '';
    },
  };

  // Shared by the screens like the lane, so a session paid for on one screen can be settled from
  // another.
  const sessions = createPaidSessions(service);

  async function open() {
    const selection = createGameSelection(service, async () => []);
    const toast = (_type: string, message: string) => void toasts.push(message);
    // Each screen has its own session and selection, over the same bridge, service, clock and
    // lane.
    const session = new AcceleratorSession({
      bridge: bridge as unknown as AcceleratorBridge,
      isWindows: true,
      service,
      sessions,
      selection,
      clock,
      toast,
      lane,
    });
    void selection.loadAcceleratorGames();
    // Passing no time still lets the pending promises settle, so the games are loaded and the
    // restore check has had its turn.
    await clock.pass(0);
    return Object.assign(session, { selection });
  }
  async function run() {
    const session = await open();
    // Not awaited: the start needs the clock to move, which happens on the next line.
    void session.startAcceleration();
    await clock.pass(3000);
    // Tests that use `run` therefore list only what happens after the start.
    calls.length = 0;
    return session;
  }
  return { clock, lane, calls, toasts, state, bridge, service, results, becomes, open, run };
}

describe('starting', () => {
  test('a double click starts once, and "starting" stays for three seconds', async () => {
    const { open, clock, calls } = machine();
    const session = await open();
    void session.startAcceleration();
    void session.startAcceleration();
    // The library has been running since about 1,000 ms, yet one millisecond before three seconds
    // the screen must still say "starting".
    await clock.pass(2999);
    expect(session.get()).toMatchObject({ status: 'starting', game: '游戏1', route: '智能优选' });
    await clock.pass(5001);
    // Of the 8,000 ms passed, the first 3,000 belong to "starting", which leaves 5 elapsed
    // seconds. The call shows region 11, the first of game 1, and node 0 because none was chosen.
    expect([session.get().status, session.time.elapsed.get(), calls]).toEqual(['running', 5, ['start 11/0']]);
    session.close();
    // A closed screen must leave no timers behind.
    expect(clock.waiting).toBe(0);
  });

  type Machine = ReturnType<typeof machine>;
  // Each case gives a failure, the state it must show and the calls it must cause. The calls grow
  // with the progress made: nothing before a session is granted, a settlement once there is one,
  // and a stop before it as soon as a credential has been handed to the library.
  test.each<[string, (m: Machine) => unknown, object, string[]]>([
    [
      'no network',
      (m) => m.service.start.mockRejectedValue(new TypeError('Failed to fetch')),
      { status: 'error', error: '加速启动失败' },
      [],
    ],
    ['an error response', (m) => m.service.start.mockRejectedValue({ message: '不行' }), { error: '加速启动失败' }, []],
    [
      'insufficient time',
      (m) => m.service.start.mockRejectedValue(new Error('Quota INSUFFICIENT')),
      { status: 'idle', error: '', noTimeDialog: true },
      [],
    ],
    ['a declined elevation', (m) => m.bridge.init.mockResolvedValue(false), { error: 'SDK 初始化失败' }, ['settle s1']],
    [
      'a rejected credential',
      (m) => m.bridge.setUser.mockResolvedValue({ code: 7 }),
      { error: '设置用户信息失败 (code: 7)' },
      ['stop', 'settle s1'],
    ],
    [
      'a failure of the library',
      (m) => m.clock.after(500, () => m.results.tell({ code: 5 })),
      { status: 'error', error: '加速失败' },
      ['start 11/0', 'stop', 'settle s1'],
    ],
    [
      'a timeout that is reported after the idle status',
      (m) =>
        m.clock.after(500, () => {
          // The idle status arrives first and alone would look like an ordinary end; the message
          // of the result that follows must still be shown.
          m.becomes('idle');
          m.results.tell({ code: -1, msg: '加速器启动超时' });
        }),
      { status: 'error', error: '加速器启动超时' },
      ['start 11/0', 'stop', 'settle s1'],
    ],
  ])('fails with %s', async (_name, arrange, shown, calls) => {
    const m = machine();
    const session = await m.open();
    arrange(m);
    void session.startAcceleration();
    await m.clock.pass(4000);
    // Holds for every case: no game is shown as accelerating, and a new start is possible.
    expect(session.get()).toMatchObject({ ...shown, game: '', startInFlight: false });
    expect(m.calls).toEqual(calls);
  });

  // `answer` delays a value by a second, so each case can hold the start at a different one of its
  // waits.
  type Wait = (m: Machine, answer: <T>(value: T) => Promise<T>) => unknown;
  test.each<[string, Wait, string[]]>([
    [
      'for an earlier command, with another run to stop',
      (m, late) => {
        // A running status gives the start something to stop first. Signing out while it is still
        // queued must prevent that stop as well.
        m.state.native = 'running';
        m.lane(() => late(0));
      },
      [],
    ],
    ['for the remaining time', (m, late) => m.service.remain.mockImplementation(() => late(m.state.remain)), []],
    [
      'for the session',
      (m, late) => m.service.start.mockImplementation(() => late({ token: 'grant', sessionId: 's1' })),
      ['settle s1'],
    ],
    ['for administrator rights', (m, late) => m.bridge.init.mockImplementation(() => late(true)), ['settle s1']],
    ['for the library', (m, late) => m.bridge.setUser.mockImplementation(() => late({ code: 0 })), ['settle s1']],
  ])('is abandoned when the user signs out while it waits %s', async (_, wait, expected) => {
    const m = machine();
    const session = await m.open();
    // The sign-out state is shared by the whole module. Registering the reset before `begin`
    // undoes it even when an expectation fails.
    onTestFinished(sessionEnd.cancel);
    wait(m, (value) => sleep(1000, { clock: m.clock }).then(() => value));
    void session.startAcceleration();
    // Half of the one-second delay, so the sign-out falls within the wait.
    await m.clock.pass(500);
    // Counted before the sign-out: the answer that arrives afterwards must not lead to another
    // request for administrator rights. One already asked for is allowed.
    const asked = m.bridge.init.mock.calls.length;
    sessionEnd.begin();
    await m.clock.pass(5000);
    expect([m.calls, session.get().status]).toEqual([expected, 'idle']);
    // Compared with the earlier count rather than zero, since some cases reach `init` before the
    // user signs out.
    expect(m.bridge.init).toHaveBeenCalledTimes(asked);
  });

  test('with no time left, a run that is already starting still reaches "running" behind the dialog', async () => {
    const { open, clock, state, calls } = machine();
    const session = await open();
    void session.startAcceleration();
    // The library is already running, but the screen stays at "starting" until 3,000 ms.
    await clock.pass(2000);
    state.remain.remain_seconds = 0;
    // This second attempt finds no time left and opens the dialog; it must not end the first.
    void session.startAcceleration();
    await clock.pass(1000);
    expect([session.get(), calls]).toMatchObject([{ status: 'running', noTimeDialog: true }, ['start 11/0']]);
  });

  test('stops a run that a failed restore check did not find', async () => {
    const { run, open, service, calls } = machine();
    // Closing a screen leaves the run going on the machine.
    (await run()).close();
    // The new screen's restore check gets no answer, so it does not know of the run.
    service.remain.mockResolvedValueOnce(undefined);
    await (await open()).startAcceleration();
    // The start must still stop that run before its own; two starts in a row would be the failure.
    expect(calls).toEqual(['stop', 'start 11/0']);
  });
});

describe('stopping', () => {
  test('a start waits for a stop that fails twice, also from a screen opened later', async () => {
    const { run, open, clock, state, calls, toasts } = machine();
    const first = await run();
    // The first attempt and the first retry fail, and the second retry succeeds.
    state.refusals = 2;
    void first.stopAcceleration();
    // A second request during the retries resolves to false and adds no stop of its own.
    expect(await first.stopAcceleration()).toBe(false);
    first.close();
    const second = await open();
    void second.startAcceleration();
    // Covers the waits of 2 and 5 seconds and the three seconds of the start queued behind them.
    await clock.pass(20_000);
    // The three stops are one attempt with two retries. The settlement comes after the stop that
    // worked, and the new start comes last although it was requested before the retries.
    expect(calls).toEqual(['stop', 'stop', 'stop', 'settle s1', 'start 11/0']);
    expect(toasts).toEqual(['停止加速失败，2 秒后自动重试（1/3）', '停止加速失败，5 秒后自动重试（2/3）']);
    expect(second.get().status).toBe('running');
  });

  test('a stop that fails four times keeps the run and its session', async () => {
    const { run, clock, state, calls } = machine();
    const session = await run();
    // One attempt and three retries, so every stop fails.
    state.refusals = 4;
    void session.stopAcceleration();
    await clock.pass(17_000);
    expect(session.get()).toMatchObject({ status: 'running', error: '加速器停止失败：忙' });
    // There is no settlement, because the run goes on and still needs its session.
    expect(calls).toEqual(['stop', 'stop', 'stop', 'stop']);
  });

  test('a run that the desktop process ended is settled', async () => {
    const { run, clock, becomes, calls } = machine();
    const session = await run();
    becomes('idle');
    await clock.pass(0);
    // The stop is sent although the status is already idle, and the session is settled after it.
    expect([session.get().status, calls]).toEqual(['idle', ['stop', 'settle s1']]);
  });

  test('the failure of a replaced run does not stop its successor', async () => {
    const { run, clock, results, calls } = machine();
    const session = await run();
    // Replaces the run; the failure on the next line belongs to the old run, which has not been
    // stopped yet.
    void session.startAcceleration();
    results.tell({ code: 5 });
    await clock.pass(5000);
    // One stop and one start are those of the replacement. Treating the failure as the successor's
    // would add another stop and end in an error.
    expect([session.get().status, calls]).toEqual(['running', ['stop', 'start 11/0']]);
  });

  test('the countdown warns, includes added time, and stops the run at zero', async () => {
    const { run, clock, state, calls, toasts } = machine(70);
    const session = await run();
    // Brings the remaining time below a minute, which raises the first warning.
    await clock.pass(60_000);
    state.remain.remain_seconds = 100;
    // The countdown goes on from the new 100 seconds, above the minute again, so a second warning
    // is due later.
    await session.refreshRemaining();
    await clock.pass(99_000);
    // 100 - 99 leaves one second, with the run still going.
    expect([session.get().status, session.time.remaining.get()]).toEqual(['running', 1]);
    await clock.pass(1000);
    // The countdown at zero takes the same path as a stop by the user: first the stop, then the
    // settlement.
    expect(calls).toEqual(['stop', 'settle s1']);
    const warning = '剩余加速时长不足 1 分钟，将自动停止';
    expect(toasts).toEqual([warning, warning, '加速时长已耗尽，正在停止加速', '加速时长已耗尽，已自动停止加速']);
  });
});

describe('restoring', () => {
  test('a screen reopened during a start shows that run, with its game, region and elapsed time', async () => {
    const { open, clock, bridge, calls } = machine();
    // The elevation takes five seconds, so the first screen closes while its start waits for it.
    bridge.init.mockImplementation(() => sleep(5000, { clock }).then(() => true));
    const first = await open();
    // Game 2 and region 22 are not what a new screen selects by itself, so seeing them proves that
    // they were restored.
    await first.selection.selectGame({ game_id: 2, name: '游戏2' }, 22);
    void first.startAcceleration();
    await clock.pass(1000);
    first.close();
    const second = await open();
    // Time stands at 6,000 ms: the elevation has taken 5,000 and the library's start 1,000.
    await clock.pass(5000);
    // A single start: closing did not abandon it, and the second screen did not begin another.
    expect(calls).toEqual(['start 22/0']);
    expect(second.get()).toMatchObject({ status: 'running', game: '游戏2' });
    expect([second.selection.get().region?.id, second.time.elapsed.get()]).toEqual([22, 5]);
  });

  test.each([
    ['running', []],
    ['idle', ['stop', 'settle s1']],
  ] as const)('applies a status that changes to %s during the restore', async (status, expected) => {
    const { run, open, state, service, becomes, calls } = machine();
    (await run()).close();
    // Set without telling the listeners, so the new screen learns of it by asking.
    state.native = 'starting';
    // The restore's first request is answered normally, and the status changes while the second is
    // being answered. The screen must end with the newer status, not with the "starting" it read
    // before.
    service.remain.mockResolvedValueOnce({ ...state.remain }).mockImplementationOnce(async () => {
      becomes(status);
      return state.remain;
    });
    expect([(await open()).get().status, calls]).toEqual([status, expected]);
  });

  test.each([
    [0, { status: 'idle' }, 'settle old'],
    [4, { status: 'error', error: '检测到上次加速仍可能运行，停止失败：忙。请重试停止或重新加速。' }, 'stop'],
  ])('a stale session is settled only after a confirmed stop (%i failed stops)', async (refusals, shown, last) => {
    const { open, clock, state, calls, toasts } = machine();
    // The service still reports a session although nothing shows as running. Four refusals exhaust
    // the attempt and its three retries.
    Object.assign(state, { refusals, remain: { current_session: 'old' } });
    const session = await open();
    await clock.pass(17_000);
    // When every stop fails, the last call is a stop and the session stays unsettled. Neither case
    // raises a toast; the failure is shown in the state instead.
    expect([session.get(), calls.at(-1), toasts]).toMatchObject([shown, last, []]);
  });
});

describe('late work', () => {
  test('a node request queued behind a start does not replace the run’s credential', async () => {
    const { open, clock, bridge } = machine();
    const session = await open();
    void session.startAcceleration();
    // Asked while the start is under way, so it queues in the same lane.
    const ready = session.ensureSdkReady();
    await clock.pass(3000);
    // The library got one credential, that of the run. A second call with the service's plain
    // token would have replaced it during the run.
    expect([await ready, bridge.setUser.mock.calls]).toEqual([true, [['grant']]]);
  });

  test('a success reported after the stop does not show the run again', async () => {
    const { run, clock, results } = machine();
    const session = await run();
    await session.stopAcceleration();
    // The result arrives when there is no run left for it to belong to.
    results.tell({ code: 0 });
    await clock.pass(3000);
    expect(session.get().status).toBe('idle');
  });

  test('a restore check that outlives its screen stops and settles nothing', async () => {
    const { open, clock, service, calls } = machine();
    // Reports a stale session, which an open screen would stop and settle as in the restore test
    // above.
    service.remain.mockImplementationOnce(() => sleep(1000, { clock }).then(() => ({ current_session: 'old' })));
    // Opening passes no time, so the check is still waiting when the screen closes and is answered
    // a second later.
    (await open()).close();
    await clock.pass(2000);
    expect(calls).toEqual([]);
  });
});
