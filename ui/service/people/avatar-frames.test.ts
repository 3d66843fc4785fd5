/*
 * Tests `AvatarFrameCache` against a mock loader and a fake clock, so that batching, expiry and
 * retries run without real waiting. Each test subscribes to some users, moves the clock and then
 * checks which ids were loaded and which URLs the cache gives. Passing 0 ms is enough to send the
 * waiting requests and receive their answers.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { type FakeClock, fakeClock } from '../../kit/fake-clock.ts';
import { type AvatarFrame, AvatarFrameCache } from './avatar-frames.ts';

const MINUTE = 60_000;
const url = (name: string) => `https://cdn.example/${name}.png`;

let clock: FakeClock;
let frames: AvatarFrameCache;
/** The mock service's frames, by user id. */
let worn: Record<number, string>;
/**
 * Leaves out users without a frame instead of returning an empty URL, so the cache has to fill the
 * gap itself.
 */
const load = vi.fn(
  async (ids: number[]): Promise<AvatarFrame[]> =>
    ids.flatMap((user_id) => (worn[user_id] ? { user_id, image_url: url(worn[user_id]) } : [])),
);

// `mockClear` drops the recorded calls but keeps the implementation. The new clock and cache make
// sure that no timer or frame carries over from the previous test.
beforeEach(() => {
  load.mockClear();
  worn = { 1: 'neon' };
  clock = fakeClock();
  frames = new AvatarFrameCache(load, clock);
});

describe('avatar frames', () => {
  test('batches the requests for users who appear together, 100 at a time', async () => {
    for (let id = 1; id <= 250; id++) frames.subscribe(id, () => {});
    // None of these is a positive whole number, so they must add nothing to the 250 ids.
    for (const nobody of ['0', 'abc', '', -1, 2.5, null]) frames.subscribe(nobody, () => {});
    // The string '1' means the same user as the number 1, so the batches stay at 100, 100 and 50.
    frames.subscribe('1', () => {});
    await clock.pass(0);
    expect(load.mock.calls.map(([ids]) => ids.length)).toEqual([100, 100, 50]);
    expect([frames.get('1'), frames.get(2)]).toEqual([url('neon'), '']);
  });

  test('refetches visible users every five minutes, and keeps their frames meanwhile', async () => {
    const changed = vi.fn();
    frames.subscribe(1, changed);
    const leave = frames.subscribe(2, () => {});
    await clock.pass(0);
    // User 2 is no longer shown when the frames expire, so the second request holds only user 1.
    leave();
    worn = { 1: 'soda' };
    load.mockImplementationOnce(async (ids) => {
      // Runs while the refresh is under way, when the old frame must still be there.
      expect(frames.get(1)).toBe(url('neon'));
      return ids.map((user_id) => ({ user_id, image_url: url('soda') }));
    });
    await clock.pass(5 * MINUTE);
    expect(load.mock.calls.map(([ids]) => ids)).toEqual([[1, 2], [1]]);
    expect(frames.get(1)).toBe(url('soda'));
    // Once for the first load and once for the refresh.
    expect(changed).toHaveBeenCalledTimes(2);
  });

  test('ignores a response requested before the frame was changed', async () => {
    let answer = (_frames: AvatarFrame[]) => {};
    load.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)));
    frames.subscribe(1, () => {});
    await clock.pass(0);
    // The first request is still unanswered here, so the cache only marks it as stale; a second
    // request waits until the answer arrives.
    frames.invalidate(1);
    await clock.pass(0);
    expect(load).toHaveBeenCalledTimes(1);
    worn = { 1: 'soda' };
    // The late answer still says neon. It is dropped, and user 1 is asked for again, which gives
    // soda.
    answer([{ user_id: 1, image_url: url('neon') }]);
    await clock.pass(0);
    expect(frames.get(1)).toBe(url('soda'));
  });

  test('shows no frames for 30 s after a failure', async () => {
    vi.spyOn(console, 'error').mockImplementationOnce(() => {});
    load.mockRejectedValueOnce(new Error('offline'));
    frames.subscribe(1, () => {});
    // Covers the failed load at 0 s and stops 1 s before the retry.
    await clock.pass(29_000);
    expect([load.mock.calls.length, frames.get(1)]).toEqual([1, '']);
    await clock.pass(1000);
    expect(frames.get(1)).toBe(url('neon'));
  });
});
