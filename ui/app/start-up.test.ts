// @vitest-environment happy-dom
import { QueryClient } from '@tanstack/react-query';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { fakeClock } from '../kit/fake-clock.ts';
import { communityGuildsQuery, lobbyBannersQuery, myGuildsQuery, openRoomsQuery } from '../service/first-screen.ts';
import { readGuilds } from '../service/guild/guild.ts';
import { getToken, setTokens } from '../service/session/tokens.ts';
import { createStartUp, startupImages } from './start-up.ts';

/**
 * Replaces the system clock, so the limits of 8 s and 3 s run out only through clock.pass and no
 * test really waits.
 */
const clock = fakeClock();
const auth = { consumePendingTokens: vi.fn(), logout: vi.fn(), syncAuthToken: vi.fn() };
const startup = { ready: vi.fn() };
const router = { replace: vi.fn() };
/**
 * Each start-up has its own cache, preload and ready flag. It reads hasToken when created, so a
 * test that needs a stored session must call setTokens first.
 */
const start = () => createStartUp(new QueryClient(), clock);

beforeEach(() => {
  vi.clearAllMocks();
  localStorage.clear();
  vi.stubGlobal('auth', auth);
  vi.stubGlobal('startup', startup);
  // Each request succeeds with empty data, so the preload finishes with no images to load.
  vi.stubGlobal('fetch', async () => Response.json({ code: 0, data: {} }));
  // By default no login is waiting to hand over its tokens.
  auth.consumePendingTokens.mockResolvedValue(null);
});

describe('start-up', () => {
  test('with a stored session, reports ready once however often the page changes', async () => {
    setTokens('stored', 'refresh');
    // Leaves only the start-up's own calls to be counted, not any made while storing the tokens.
    auth.syncAuthToken.mockClear();
    const { arrive } = start();
    // Two overlapping arrivals share one preload, and the first to pass it sets the ready flag.
    // The third comes after everything is done and must not report again.
    await Promise.all([arrive(router), arrive(router)]);
    await arrive(router);
    expect(startup.ready).toHaveBeenCalledTimes(1);
    expect(auth.consumePendingTokens).not.toHaveBeenCalled();
    expect(auth.syncAuthToken).toHaveBeenCalledWith('stored');
  });

  test('claims the login’s tokens, which are handed out once', async () => {
    const tokens = { access_token: 'handed', refresh_token: 'refresh', auto_login: true };
    // Only the first request gets the tokens and another would get null, so the two arrivals below
    // have to share one claim.
    auth.consumePendingTokens.mockResolvedValueOnce(tokens);
    const { arrive, signedIn } = start();
    expect(signedIn.get()).toBe(false);
    await Promise.all([arrive(router), arrive(router)]);
    expect([getToken(), signedIn.get()]).toEqual(['handed', true]);
    expect(auth.logout).not.toHaveBeenCalled();
    expect(startup.ready).toHaveBeenCalledTimes(1);
  });

  test('returns to the login without a session', async () => {
    await start().arrive(router);
    expect(auth.logout).toHaveBeenCalledTimes(1);
    // Without the auth bridge the window counts as a browser, where the router goes to the login
    // instead of the main process logging out.
    vi.stubGlobal('auth', undefined);
    await start().arrive(router);
    expect(router.replace).toHaveBeenCalledWith('/login');
    expect(startup.ready).not.toHaveBeenCalled();
  });

  test('waits at most 8 s for a service that never responds', async () => {
    setTokens('stored', 'refresh');
    vi.stubGlobal('fetch', () => new Promise(() => {}));
    // Not awaited: it stays pending until the clock moves, so awaiting it here would hang the
    // test.
    void start().arrive(router);
    await clock.pass(7999);
    expect(startup.ready).not.toHaveBeenCalled();
    // Completes the 8000 ms. The cache is still empty, so there are no images to wait for and
    // ready follows directly.
    await clock.pass(1);
    expect(startup.ready).toHaveBeenCalledTimes(1);
  });

  test('preloads the first screen’s images in display order', () => {
    const cache = new QueryClient();
    const https = (name: string) => `https://files.test/${name}`;
    // The null avatar and the null member must be skipped without an error.
    const room = { game_cover_url: https('game'), owner_avatar: null, members: [{ avatar: https('member') }, null] };
    // A blank icon address is trimmed to nothing and left out.
    cache.setQueryData(lobbyBannersQuery.queryKey, [{ image_url: https('banner'), tag_icon: ' ' }]);
    // The second guild repeats the banner's address, which is kept only at its first place; the 7
    // is no guild and adds no image.
    cache.setQueryData(
      myGuildsQuery.queryKey,
      readGuilds([{ id: 1, avatar: https('guild') }, { id: 2, avatar: https('banner') }, 7]),
    );
    cache.setQueryData(communityGuildsQuery.queryKey, { list: [{ id: 1, name: '', cover_image: https('community') }] });
    const show = (rooms: unknown[]) => {
      cache.setQueryData(openRoomsQuery().queryKey, { code: 0, data: { list: rooms } } as never);
      return startupImages(cache).map((url) => url.replace('https://files.test/', ''));
    };
    // Nine rooms are fewer than ten, so the community covers are used instead. With ten, the first
    // eight rooms count, and as they are identical their images appear once.
    expect(show(Array(9).fill(room))).toEqual(['banner', 'guild', 'community']);
    expect(show(Array(10).fill(room))).toEqual(['banner', 'guild', 'game', 'member']);

    cache.setQueryData(
      myGuildsQuery.queryKey,
      readGuilds(Array.from({ length: 200 }, (_, id) => ({ id, avatar: https(`${id}`) }))),
    );
    // One banner, 200 guild avatars and one community cover make 202 different addresses, cut to
    // the maximum of 96.
    expect(show([])).toHaveLength(96);
  });
});
