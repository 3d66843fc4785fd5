// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import {
  canShowStartupAdvertisement,
  resetStartupAdvertisementSession,
} from '../../service/promotions/advertisement-gating.ts';
import { findStartupAdvertisement } from './startup-advertisement.ts';

/**
 * Replaces the browser's Image so that preloading succeeds without a network. The load callback
 * runs in a microtask, so it is found even if it is assigned after src.
 */
class LoadedImage {
  onload = () => {};
  set src(_: string) {
    queueMicrotask(() => this.onload());
  }
}

// The tests share user '7', and a handled user gets no second search, so the session state must be
// cleared each time.
beforeEach(() => {
  resetStartupAdvertisementSession();
  vi.useFakeTimers();
  vi.stubGlobal('Image', LoadedImage);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * The second ad has no picture, so only id 1 is expected back.
 */
const slot = { display_mode: 'carousel', ads: [{ id: 1, image_url: 'a.png' }, { id: 2 }] };
const answers = (data: unknown) => async () => Response.json({ code: 0, data });
const never = () => new Promise<Response>(() => {});

describe('findStartupAdvertisement', () => {
  test.each([
    ['the ads that have a picture', answers(slot), [1]],
    ['nothing for an empty slot', answers({ ads: null }), undefined],
    ['nothing when the service fails', async () => new Response('', { status: 500 }), undefined],
    ['nothing after the timeout', never, undefined],
  ])('returns %s, and makes no second request', async (_, fetch, shown) => {
    vi.stubGlobal('fetch', fetch);
    const found = findStartupAdvertisement('7', new AbortController().signal);
    // Exactly the search's timeout, which is what ends the request that never settles.
    await vi.advanceTimersByTimeAsync(10_000);
    expect((await found)?.ads.map((ad) => ad.id)).toEqual(shown);
    expect(canShowStartupAdvertisement('7')).toBe(false);
  });

  test('an aborted attempt can be repeated', async () => {
    vi.stubGlobal('fetch', answers(slot));
    // The signal is already aborted, so the result is dropped before the user is marked.
    expect(await findStartupAdvertisement('7', AbortSignal.abort())).toBeUndefined();
    expect(canShowStartupAdvertisement('7')).toBe(true);
  });
});
