// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { signInAs } from './test-sign-in.ts';
import { clearToken } from './tokens.ts';
import { UserSigCache } from './user-sig.ts';

/**
 * In seconds, like expire_seconds; the constant of the same name in user-sig.ts is in
 * milliseconds.
 */
const HOUR = 3600;
let answer: Record<string, unknown>;
let requests = 0;

const signIn = (userId: number) => {
  signInAs(userId);
  // The ids are strings here, so the first test also covers the conversion of sdk_app_id to a
  // number. user_id has to match the token's, or the stored record would count as another user's.
  answer = { sdk_app_id: '1400', user_id: String(userId), user_sig: `sig-${userId}`, expire_seconds: 24 * HOUR };
};

beforeEach(() => {
  localStorage.clear();
  requests = 0;
  // Only Date is faked: promises and timers run as usual, and the clock stands still until a test
  // moves it, which makes the exact limits below testable.
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.stubGlobal('fetch', async () => {
    requests += 1;
    return Response.json({ code: 0, data: answer });
  });
  signIn(7);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

describe('chat and voice credentials', () => {
  test('are fetched once for concurrent callers, and kept until an hour before they expire', async () => {
    const [first] = await Promise.all([UserSigCache.ensureUserSig(), UserSigCache.ensureUserSig()]);
    expect(first.sig).toEqual({ sdk_app_id: 1400, user_id: '7', user_sig: 'sig-7', expire_seconds: 24 * HOUR });
    expect((await UserSigCache.ensureUserSig()).fromCache).toBe(true);
    expect(requests).toBe(1);

    // The record expires 24 - 1 = 23 hours after the fetch. At exactly that moment the test "now <
    // expires_at" is already false, so reading the record also removes it.
    vi.setSystemTime(Date.now() + 23 * HOUR * 1000);
    expect(UserSigCache.getCachedUserSig()).toBeUndefined();
    expect(localStorage.getItem('zovo_im_usersig')).toBeNull();
  });

  test('are ignored when they belong to a previous user', async () => {
    await UserSigCache.ensureUserSig();
    // The record of user 7 is still stored; it is passed over because its user_id differs from the
    // id in the new token.
    signIn(8);
    expect(UserSigCache.getCachedUserSig()).toBeUndefined();
    expect((await UserSigCache.ensureUserSig()).sig.user_id).toBe('8');
  });

  test('are not stored if the user signs out during the fetch', async () => {
    // The owner is taken when the fetch starts. By the time the answer arrives there is no token,
    // so the ids differ and the credentials are returned but not written.
    const fetching = UserSigCache.fetchFreshUserSig();
    clearToken();
    await fetching;
    expect(localStorage).toHaveLength(0);
  });

  // An hour is taken off each lifetime: 13 hours leave exactly 12, which isn't due yet, and one
  // second less is. One hour leaves nothing. A missing value becomes 0 and then 86,400 seconds,
  // which leaves 23 hours.
  test.each([
    ['a missing lifetime counts as a day', undefined, { usable: true, due: false }],
    ['just twelve hours left', 13 * HOUR, { usable: true, due: false }],
    ['less than twelve hours left', 13 * HOUR - 1, { usable: true, due: true }],
    ['a lifetime of one hour is expired at once', HOUR, { usable: false, due: true }],
  ])('renewal: %s', async (_, expire_seconds, { usable, due }) => {
    answer.expire_seconds = expire_seconds;
    await UserSigCache.fetchFreshUserSig();
    expect(UserSigCache.shouldRefreshUserSig()).toBe(due);
    expect(UserSigCache.getCachedUserSig() !== undefined).toBe(usable);
  });

  test('an incomplete response is rejected', async () => {
    // An empty signature counts as missing, so the fetch throws before anything is stored.
    answer.user_sig = '';
    await expect(UserSigCache.ensureUserSig()).rejects.toThrow('UserSig 数据不完整');
  });
});
