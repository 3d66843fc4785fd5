// @vitest-environment happy-dom
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { DetectedActivity } from '../../../bridge/payloads.ts';
import { fakeClock } from '../../kit/fake-clock.ts';
import { keepPresence, parseMemberActivity } from './presence.ts';

/**
 * Method, path below `/api/users/` and body of each request, in order of arrival; game list
 * requests are left out.
 */
const requests: string[] = [];
let games: unknown;
/**
 * Assigned only once `keepPresence` has loaded the games and subscribed, so a test must let the
 * clock pass before calling it.
 */
let report: (found: DetectedActivity | null) => void;
const desktopActivity = {
  start: vi.fn(),
  stop: vi.fn(),
  onDetected(listener: typeof report) {
    report = listener;
    return () => {};
  },
};

beforeEach(() => {
  requests.length = 0;
  // The second game has no process names, so it must be missing from the list passed to `start`.
  games = [
    { id: 1, name: '英雄联盟', icon_url: 'lol.png', process_names: ['lol.exe'] },
    { id: 2, name: '象棋', process_names: null },
  ];
  vi.stubGlobal('activity', desktopActivity);
  vi.stubGlobal('fetch', async (request: Request) => {
    const path = new URL(request.url).pathname;
    if (path === '/api/games') return Response.json({ code: 0, data: games });
    requests.push(`${request.method} ${path.replace('/api/users/', '')} ${await request.text()}`.trim());
    return Response.json({ code: 0 });
  });
});

describe('presence', () => {
  it.each([
    [
      { type: 'playing', name: ' 英雄联盟 ', detail: 3 },
      { type: 'playing', name: '英雄联盟' },
    ],
    [
      { data: { type: 'listening', name: '晴天', detail: '周杰伦' } },
      { type: 'listening', name: '晴天', detail: '周杰伦' },
    ],
    [{ type: 'playing', name: '  ' }, null],
    [{ type: 'constructor', name: '睡觉' }, null],
    [null, null],
  ])('reads %j as an activity', (report, activity) => expect(parseMemberActivity(report)).toEqual(activity));

  it('sends a heartbeat every minute and on events, with the activity detected by the main process', async () => {
    const clock = fakeClock();
    const end = keepPresence(clock);
    // One beat goes out at once and one at 60 s, hence two POSTs. Nothing has been detected yet,
    // so neither is followed by an activity request.
    await clock.pass(60_000);
    expect(requests.splice(0)).toEqual(['POST presence', 'POST presence']);
    expect(desktopActivity.start).toHaveBeenCalledWith([
      { gameId: '1', gameName: '英雄联盟', icon: 'lol.png', processNames: ['lol.exe'] },
    ]);

    report({ type: 'playing', name: '英雄联盟' });
    await clock.pass(0);
    window.dispatchEvent(new Event('focus'));
    await clock.pass(0);
    report(null);
    await clock.pass(0);
    const playing = 'PUT presence/activity {"type":"playing","name":"英雄联盟"}';
    // The first report sends the PUT, the focus beat sends a POST and repeats the PUT, and the
    // null report sends the DELETE.
    expect(requests.splice(0)).toEqual([playing, 'POST presence', playing, 'DELETE presence/activity']);

    end();
    window.dispatchEvent(new Event('focus'));
    // Ten minutes would bring ten more beats if the interval had survived `end`.
    await clock.pass(600_000);
    expect(requests).toEqual([]);
    expect(desktopActivity.stop).toHaveBeenCalledTimes(1);
  });

  it('times out an activity request that hangs, and sends the next', async () => {
    const clock = fakeClock();
    const end = keepPresence(clock);
    await clock.pass(0);
    const answering = fetch;
    // This request never settles, so the PUT holds the serial lane and the DELETE has to queue
    // behind it.
    vi.stubGlobal('fetch', () => new Promise(() => {}));
    report({ type: 'playing', name: '英雄联盟' });
    await clock.pass(0);
    vi.stubGlobal('fetch', answering);
    report(null);
    // Equals the activity request's time limit: only then does the lane move on to the DELETE.
    await clock.pass(10_000);
    expect(requests.at(-1)).toBe('DELETE presence/activity');
    end();
  });
});
