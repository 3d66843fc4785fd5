/*
 * Checks where each kind of banner address leads. The stubs for the direct chat, `location.assign`
 * and `window.open` write to one shared list, so a case also fails if an address opens the wrong
 * thing or more than one.
 */
import { afterAll, describe, expect, test, vi } from 'vitest';
import { openBannerTarget } from './open-banner-target.ts';

/**
 * Vitest moves `vi.mock` above the imports, so the list that its factory uses must be hoisted too.
 */
const opened = vi.hoisted((): string[] => []);
vi.mock('../messaging/direct-message-origin-store.ts', () => ({
  openDirectChat: (id: string) => opened.push(`chat ${id}`),
}));
afterAll(() => void vi.unstubAllGlobals());

describe('openBannerTarget', () => {
  test.each([
    ['zovo://dm/42', ['chat 42']],
    ['zovo://home', ['location zovo://home']],
    ['https://a.test/', ['window https://a.test/']],
    ['javascript:alert(1)', []],
    ['file:///C:/Windows/System32/calc.exe', []],
    ['', []],
  ])('"%s" opens %j', (target, expected) => {
    vi.stubGlobal('location', { assign: (url: string) => opened.push(`location ${url}`) });
    vi.stubGlobal('window', { open: (url: string) => opened.push(`window ${url}`) });
    openBannerTarget(target);
    // `splice(0)` returns the entries and empties the list, so the next case starts from nothing.
    expect(opened.splice(0)).toEqual(expected);
  });
});
