/*
 * Checks the ordering, retry and cancellation rules of the flow helpers without real delays. Tests
 * that involve time create a fake clock and hand it to the helper or its work, then move it with
 * `pass`, which also lets promises settle. `waiting` at 0 then shows that no timer was left
 * behind.
 */
import { describe, expect, test } from 'vitest';
import { fakeClock } from './fake-clock.ts';
import { backOff, retry, serialLane, singleFlight, TimeOutError, Turns, withTimeOut } from './flow.ts';

describe('async flow control', () => {
  test('a turn is stale after a later turn or end()', () => {
    const turns = new Turns();
    const first = turns.next();
    expect(first.stale).toBe(false);
    const second = turns.next();
    expect([first.stale, second.stale]).toEqual([true, false]);
    turns.end();
    expect(second.stale).toBe(true);
  });

  test('singleFlight shares a pending call per key, and does not cache failures', async () => {
    const asked: string[] = [];
    const load = singleFlight(async (id: string) => {
      asked.push(id);
      // Only the very first call fails. Both early calls for '1' share that rejection, and the
      // later one asks again, hence the second '1' in `asked`.
      if (asked.length === 1) throw new Error('offline');
      return id;
    });
    const [one, other, two] = await Promise.allSettled([load('1'), load('1'), load('2')]);
    expect([one.status, other.status, two.status]).toEqual(['rejected', 'rejected', 'fulfilled']);
    expect(await load('1')).toBe('1');
    expect(asked).toEqual(['1', '2', '1']);
  });

  test('serialLane keeps the call order and continues after a failure', async () => {
    const clock = fakeClock();
    const lane = serialLane();
    const done: string[] = [];
    const slow = lane(() => new Promise<void>((resolve) => clock.after(100, resolve))).then(() => done.push('slow'));
    const broken = lane(() => Promise.reject(new Error('no'))).catch(() => done.push('broken'));
    const quick = lane(() => 1).then(() => done.push('quick'));
    // The lane starts its work in a microtask. `pass` settles before it moves the time, so the
    // timer is set at 0 and falls due at 100, in the second pass.
    await clock.pass(50);
    expect(done).toEqual([]);
    await clock.pass(50);
    await Promise.all([slow, broken, quick]);
    expect(done).toEqual(['slow', 'broken', 'quick']);
  });

  test('retry backs off, and stops at its limit, on a non-retryable error or on abort', async () => {
    const clock = fakeClock();
    const at: number[] = [];
    const fail = (message: string) => async () => {
      at.push(clock.now());
      throw new Error(message);
    };
    const wait = backOff(1000, 4000);

    // The expectation is attached before time moves, because the promise rejects during `pass` and
    // would otherwise count as an unhandled rejection.
    const limited = expect(retry(fail('busy'), { tries: 5, wait, clock })).rejects.toThrow('busy');
    await clock.pass(20_000);
    await limited;
    // The waits are 1000, 2000, 4000 and again 4000, the cap. The fifth failure reaches `tries`
    // and throws without another wait.
    expect(at).toEqual([0, 1000, 3000, 7000, 11_000]);

    at.length = 0;
    const worthIt = (error: unknown) => (error as Error).message !== 'refused';
    await expect(retry(fail('refused'), { tries: 5, wait, worthIt, clock })).rejects.toThrow('refused');
    expect(at).toHaveLength(1);

    const stop = new AbortController();
    const stopped = expect(
      retry(fail('busy'), { tries: Number.POSITIVE_INFINITY, wait, signal: stop.signal, clock }),
    ).rejects.toThrow('signed out');
    // Runs the second attempt, so the abort lands in the 2000 ms wait that follows it and must
    // cancel that timer.
    await clock.pass(1000);
    stop.abort(new Error('signed out'));
    await stopped;
    expect(clock.waiting).toBe(0);
  });

  test('withTimeOut rejects and aborts the work; a result in time leaves no timer', async () => {
    const clock = fakeClock();
    let told = false;
    const never = withTimeOut(
      8000,
      (signal) =>
        new Promise((_, reject) => {
          signal.addEventListener('abort', () => {
            told = true;
            reject(new Error('aborted'));
          });
        }),
      clock,
    );
    // The work rejects with its own error on abort, so this holds only if the timeout rejects
    // before it aborts.
    const ended = expect(never).rejects.toBeInstanceOf(TimeOutError);
    await clock.pass(8000);
    await ended;
    expect(told).toBe(true);

    expect(await withTimeOut(8000, async () => 'here', clock)).toBe('here');
    expect(clock.waiting).toBe(0);
  });
});
