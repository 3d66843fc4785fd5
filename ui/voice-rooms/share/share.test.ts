/*
 * Tests the stage choice, the quality labels and the timing of remote views. The first two are
 * pure functions checked with tables. The timing tests give `SharePictures` a fake clock and fake
 * views, so minutes pass at once and no browser element is needed.
 */
import { describe, expect, it, vi } from 'vitest';
import { fakeClock } from '../../kit/fake-clock.ts';
import { SharePictures } from './share-picture.ts';
import { shareQuality } from './share-quality.ts';
import { DISMISSED_STAGE, EMPTY_STAGE, settleStage } from './stage-choice.ts';

describe('the stage', () => {
  it.each([
    [EMPTY_STAGE, ['a', 'b'], { id: 'a', dismissed: false }],
    [{ id: 'b', dismissed: false }, ['a', 'b'], { id: 'b', dismissed: false }],
    [{ id: 'b', dismissed: false }, ['a'], { id: 'a', dismissed: false }],
    [DISMISSED_STAGE, ['a', 'b'], DISMISSED_STAGE],
    [DISMISSED_STAGE, [], EMPTY_STAGE],
  ])('goes from %j with %j watched to %j', (before, watched, after) => {
    expect(settleStage(before, watched)).toEqual(after);
  });

  // Only the first row has no profile. The last shows that an explicit profile at original
  // resolution counts as custom, even at 30 frames.
  it.each([
    [null, '标准版 原画 30帧'],
    [{ resolution: '720p', frameRate: 30 }, '标准版 720p 30帧'],
    [{ resolution: '1080p', frameRate: 60 }, '自定义 1080p 60帧'],
    [{ resolution: 'original', frameRate: 30 }, '自定义 原画 30帧'],
  ] as const)('names the quality %j', (profile, chips) => {
    expect(shareQuality(profile).join(' ')).toBe(chips);
  });
});

describe("a sharer's remote view", () => {
  function setUp(startTakes: number) {
    const clock = fakeClock();
    const calls: string[] = [];
    // Logs each call with the milliseconds since `setUp`, then resolves after `ms` on the fake
    // clock.
    const call = (name: string, ms: number) => () => {
      calls.push(`${name} ${clock.now() - began}`);
      return new Promise<void>((resolve) => clock.after(ms, resolve));
    };
    const began = clock.now();
    const views = {
      startRemoteVideo: call('start', startTakes),
      stopRemoteVideo: call('stop', 100),
      getVideoSnapshot: vi.fn(() => 'still'),
      getLocalScreenVideoTrack: () => null,
    };
    return { clock, calls, views, pictures: new SharePictures(views, clock) };
  }

  // A start of 300 ms is stopped at 300, and the stop takes 100 ms, so the next start comes at
  // 400. A hanging start is given up after 5000 ms, which moves the next one to 5100.
  it.each([
    ['is slow', 300, ['start 0', 'stop 300', 'start 400']],
    ['hangs', 60_000, ['start 0', 'stop 5000', 'start 5100']],
  ])('is stopped before it starts again, also when the start %s', async (_, startTakes, expected) => {
    const { clock, calls, pictures } = setUp(startTakes);
    const onReady = vi.fn();
    const show = (ready = () => {}) => pictures.showRemote('8', {} as HTMLElement, ready);
    const end = show(onReady);
    // Lets the first start get past its initial `await`; ended any sooner, the view would never
    // start and there would be nothing to stop.
    await clock.pass(0);
    end();
    // This view ends while it still waits for the stop, so it leaves no start or stop in `calls`.
    show(onReady)();
    show();
    await clock.pass(70_000);
    expect(calls).toEqual(expected);
    expect(onReady).not.toHaveBeenCalled();
  });

  it('takes a snapshot after 800 ms and then every 30 s, skipping empty ones', async () => {
    const { clock, views, pictures } = setUp(0);
    const onStill = vi.fn();
    const end = pictures.takeStills('8', onStill);
    await clock.pass(800);
    views.getVideoSnapshot.mockReturnValueOnce('');
    await clock.pass(60_000);
    end();
    await clock.pass(60_000);
    // The snapshots at 800 ms and 60 s count; the one at 30 s is empty, and none follow `end`.
    expect(onStill).toHaveBeenCalledTimes(2);
  });
});
