// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { matchRoute, openRouter, pageUrl, type Router } from './router.ts';

/**
 * With `[channelId]` added, these two patterns differ only in segment count, which is why
 * '/channels/12/34' must fail to match the shorter one.
 */
const GUILD = '/channels/[guildId]';
const CHANNEL = '/channels/[guildId]/[channelId]';

describe('router', () => {
  // The fourth row opens a page by its own pattern: the ids move from the query into the path, and
  // only `university_visitor` stays in the address. The fifth row has no `guildId` in the query to
  // fill the placeholder, so nothing matches.
  test.each([
    ['/discover', '/discover/?tab=2&tab=3#top', { address: '/discover?tab=2&tab=3#top', values: { tab: '2' } }],
    [CHANNEL, '/channels/12/room_%E4%BD%A0?x=1', { values: { guildId: '12', channelId: 'room_你', x: '1' } }],
    [CHANNEL, '/channels/12/%zz', { values: { guildId: '12', channelId: '%zz' } }],
    [
      CHANNEL,
      '/channels/[guildId]/%5BchannelId%5D?university_visitor=1&guildId=12&channelId=34',
      { address: '/channels/12/34?university_visitor=1', values: { guildId: '12', channelId: '34' } },
    ],
    [GUILD, '/channels/[guildId]', undefined],
    [GUILD, '/channels/12/34', undefined],
    ['/discover', '/', undefined],
  ])('the pattern %s matches %s', (pattern, address, expected) => {
    const match = matchRoute(pattern, new URL(address, 'app://./'));
    // `toMatchObject` compares just the listed fields, so a row may leave out `address` or `path`.
    if (expected) expect(match).toMatchObject(expected);
    else expect(match).toBeUndefined();
  });

  // URL parsing treats a backslash as a slash and drops tabs, so the third and fourth addresses
  // also resolve to another host.
  test.each(['https://elsewhere.test/', '//elsewhere.test', '/\\elsewhere.test', '/\t/elsewhere.test', 'javascript:1'])(
    '%j is not a page of this window',
    (address) => expect(pageUrl(address, 'https://zovo.test/login')).toBeUndefined(),
  );

  let router: Router;
  // Replaced when `slowPage` runs, which lets a test decide when that page finishes loading.
  let loaded = () => {};
  const page = () => Promise.resolve({ default: () => null });
  const slowPage = () =>
    new Promise<{ default: () => null }>((resolve) => (loaded = () => resolve({ default: () => null })));

  beforeEach(async () => {
    // No pattern matches this path, so `openRouter` falls back to '/discover' before each test.
    history.replaceState(null, '', '/nowhere');
    router = await openRouter(
      [
        { pattern: '/discover', load: page },
        { pattern: CHANNEL, load: page },
        { pattern: '/slow', load: slowPage },
        { pattern: '/broken', load: () => Promise.reject(new Error('no file')) },
      ],
      '/discover',
    );
  });
  afterEach(() => router.close());

  test('navigates, goes back, and reports the outcome of each navigation', async () => {
    const failed = vi.fn();
    const arrived = vi.fn();
    router.onFailed(failed);
    router.subscribe(() => arrived(router.get().address));

    expect(location.pathname).toBe('/discover');
    expect(await router.push('/channels/12/34')).toBe(true);
    expect(await router.push('/broken')).toBe(false);
    expect(await router.push('https://elsewhere.test/discover')).toBe(false);
    expect(location.pathname).toBe('/channels/12/34');
    expect(failed.mock.calls.map(([address]) => address)).toEqual(['/broken', 'https://elsewhere.test/discover']);

    // Not awaited, because the load stays pending until `loaded()` runs. The `replace` below takes
    // a later turn, which makes this one stale even though its page arrives in the end.
    const superseded = router.push('/slow');
    expect(await router.replace('/discover?tab=2')).toBe(true);
    loaded();
    expect(await superseded).toBe(false);
    expect(failed).toHaveBeenLastCalledWith('/slow', expect.objectContaining({ cancelled: true }));
    expect(router.get()).toMatchObject({ pattern: '/discover', values: { tab: '2' } });
    expect(arrived.mock.calls.flat()).toEqual(['/channels/12/34', '/discover?tab=2']);

    // `pushState` fires no `popstate` event, so the test dispatches one itself.
    history.pushState(null, '', '/channels/5/6');
    dispatchEvent(new PopStateEvent('popstate'));
    await vi.waitFor(() => expect(router.get().values.guildId).toBe('5'));
  });
});
