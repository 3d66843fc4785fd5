// @vitest-environment happy-dom
import { beforeEach, describe, expect, test, vi } from 'vitest';
import {
  canShowStartupAdvertisement,
  dismissStartupAdvertisementToday,
  markStartupAdvertisementHandled,
  preloadStartupAdvertisements,
  resetStartupAdvertisementSession,
} from './advertisement-gating.ts';

const today = new Date(2026, 4, 21, 23, 59).getTime();
const tomorrow = today + 60_000;

beforeEach(() => {
  localStorage.clear();
  resetStartupAdvertisementSession();
});

describe('start-up advertisement', () => {
  test('an advertisement shows once a session, and again on the day after it was dismissed', () => {
    expect([canShowStartupAdvertisement('7'), canShowStartupAdvertisement('')]).toEqual([true, false]);
    dismissStartupAdvertisementToday('7', today);
    markStartupAdvertisementHandled('8');
    expect(canShowStartupAdvertisement('7', tomorrow)).toBe(false);
    expect(localStorage.getItem('zovo:startup-ad:dismissed-day:7')).toBe('2026-5-21');

    sessionStorage.setItem('other', '1');
    resetStartupAdvertisementSession('8');
    expect([canShowStartupAdvertisement('7', tomorrow), canShowStartupAdvertisement('8')]).toEqual([false, true]);
    resetStartupAdvertisementSession();
    expect([canShowStartupAdvertisement('7', today), canShowStartupAdvertisement('7', tomorrow)]).toEqual([
      false,
      true,
    ]);
    expect(sessionStorage).toHaveLength(1);
  });

  test('only the ads whose images load are shown, in their order', async () => {
    class Image {
      onload = () => {};
      onerror = () => {};
      set src(url: string) {
        setTimeout(url === '/broken' ? this.onerror : this.onload, url === '/slow' ? 20 : 0);
      }
    }
    vi.stubGlobal('Image', Image);
    const ads = ['slow', 'broken', ' ', 'bad', 'quick'].map((image_url) => ({ image_url }));
    const urlOf = (key: string) => {
      if (key === 'bad') throw new Error('no address');
      return `/${key}`;
    };
    const load = (signal: AbortSignal) => preloadStartupAdvertisements(ads, urlOf, signal);
    expect(await load(new AbortController().signal)).toEqual([ads[0], ads[4]]);
    expect(await load(AbortSignal.abort())).toEqual([]);
    vi.unstubAllGlobals();
  });
});
