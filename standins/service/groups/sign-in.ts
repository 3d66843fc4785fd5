// Signing in by password, SMS code and WeChat, and account security.
import { randomUUID } from 'node:crypto';
import { group, Refusal } from '../api.ts';
import { text } from '../fields.ts';
import { addUser, currentUser } from '../rules/people.ts';
import { redeemInvite } from '../rules/referrals.ts';
import type { User } from '../world.ts';

/** No SMS is sent: this code is valid for every number that requested one. */
export const SMS_CODE = '888888';

/**
 * Throws unless `text` yields exactly eleven digits starting with 1, so handlers can use the
 * result directly as a lookup key.
 */
const phoneOf = (value: unknown): string => {
  const phone = text(value);
  if (!/^1\d{10}$/.test(phone)) throw new Refusal('手机号格式不正确');
  return phone;
};

/**
 * Skips `text` and measures the string as sent. A value that is not a string becomes empty and
 * fails the length check.
 */
const passwordOf = (value: unknown): string => {
  const password = typeof value === 'string' ? value : '';
  if (password.length < 6) throw new Refusal('密码至少 6 位');
  return password;
};

export default group((api, world) => {
  // Numbers with a code outstanding. Asking twice still leaves one entry, and one successful check
  // uses it up.
  const asked = new Set<string>();
  // States issued by login-config and not yet returned through the callback.
  const states = new Set<string>();
  /** WeChat accounts that were scanned and have no phone number yet. */
  const unbound = new Map<string, string>();

  // Scans all users. The test for an empty argument keeps it from matching an account that has no
  // number.
  const byPhone = (phone: string) => [...world.users.values()].find((user) => phone !== '' && user.phone === phone);

  // A correct code is used up, while a wrong one leaves the request open for another try. Handlers
  // therefore make their other checks first, so that a refusal there doesn't cost the user the
  // code.
  const checkCode = (phone: string, code: unknown): void => {
    if (!asked.has(phone) || text(code) !== SMS_CODE) throw new Refusal('验证码错误或已过期');
    asked.delete(phone);
  };

  // Each way of signing in ends here. It withdraws a scheduled account deletion, and changes the
  // user before `currentUser` builds the answer from it.
  const signIn = (user: User) => {
    user.seen_at = Date.now();
    user.deletion_at = null;
    return { ...world.sessions.start(user), user: currentUser(user) };
  };

  /** Returns the number's user, or registers a new one with an optional invite code. */
  const register = (phone: string, inviteCode: unknown): User => {
    // An existing account is returned as it is, so its invite code is ignored.
    const known = byPhone(phone);
    if (known) return known;
    // A number ending in 1234 gets the nickname 玩家1234.
    const user = addUser(world, { nickname: `玩家${phone.slice(-4)}`, phone });
    if (text(inviteCode)) redeemInvite(world, user, text(inviteCode));
    return user;
  };

  api.open.post('/api/auth/password/login', ({ body }) => {
    const user = byPhone(phoneOf(body.phone));
    // An account registered by SMS may have no password yet. Testing the stored one first keeps an
    // empty submitted password from matching it.
    if (!user?.password || body.password !== user.password) throw new Refusal('手机号或密码错误');
    return signIn(user);
  });

  api.open.post('/api/auth/sms/send', ({ body }) => {
    const phone = phoneOf(body.phone);
    asked.add(phone);
    console.log(`SMS code ${SMS_CODE} → ${phone}`);
  });

  // Requests a code for the account's own number, which changing the phone and unbinding WeChat
  // both check.
  api.post('/api/auth/sms/current', ({ user }) => {
    if (!user.phone) throw new Refusal('尚未绑定手机号');
    asked.add(user.phone);
    console.log(`SMS code ${SMS_CODE} → ${user.phone}`);
  });

  api.open.post('/api/auth/sms/login', ({ body }) => {
    const phone = phoneOf(body.phone);
    // Must precede `register`, or a wrong code would still create an account.
    checkCode(phone, body.code);
    return signIn(register(phone, body.invite_code));
  });

  api.open.post('/api/auth/refresh', ({ body }) => {
    const pair = world.sessions.refresh(text(body.refresh_token));
    if (!pair) throw new Refusal('登录已失效，请重新登录', { status: 401 });
    return pair;
  });

  api.post('/api/auth/logout', ({ user, token }) => {
    // Ends the session of this token, whereas changing or resetting the password ends all the
    // user's sessions.
    world.sessions.end(token);
    user.seen_at = 0;
  });

  api.open.post('/api/auth/password/reset', ({ body }) => {
    const phone = phoneOf(body.phone);
    const password = passwordOf(body.new_password);
    const user = byPhone(phone);
    if (!user) throw new Refusal('该手机号尚未注册');
    // Comes after the password and account checks, so a password that is too short doesn't use up
    // the code.
    checkCode(phone, body.code);
    user.password = password;
    world.sessions.endAll(user);
  });

  api.post('/api/auth/password/set', ({ user, body }) => {
    // Covers only the first password; replacing one goes through the route that asks for the old
    // one.
    if (user.password) throw new Refusal('已设置过密码');
    user.password = passwordOf(body.password);
  });

  api.put('/api/user/password', ({ user, body }) => {
    if (!user.password || body.old_password !== user.password) throw new Refusal('原密码错误');
    user.password = passwordOf(body.new_password);
    world.sessions.endAll(user);
  });

  api.put('/api/user/phone', ({ user, body }) => {
    const phone = phoneOf(body.new_phone);
    if (byPhone(phone)) throw new Refusal('该手机号已被使用');
    // Tests the new number's code without using it up, because the check of the current number
    // below can still refuse. Both requests are consumed only once both codes are right.
    if (!asked.has(phone) || text(body.new_phone_code) !== SMS_CODE) throw new Refusal('新手机号验证码错误');
    checkCode(user.phone, body.current_phone_code);
    asked.delete(phone);
    user.phone = phone;
  });

  api.post('/api/user/account/deletion', ({ user }) => {
    // Seven days from now, or 604,800,000 ms. `signIn` clears the date again.
    user.deletion_at = Date.now() + 7 * 86_400_000;
    return { scheduled_at: new Date(user.deletion_at).toISOString() };
  });

  // WeChat: the widget shows a page of this service, where a click simulates the scan.

  api.open.get('/api/auth/wechat/login-config', ({ origin }) => {
    const state = randomUUID();
    states.add(state);
    return { appid: 'wx-zovo', redirect_uri: `${origin}/wechat/callback`, state, scope: 'snsapi_login' };
  });

  api.open.get('/api/auth/wechat/url', ({ origin }) => ({ url: `${origin}/wechat/scan` }));

  api.open.get('/api/auth/wechat/callback', ({ query }) => {
    // `delete` returns false for an unknown state, so this one call both checks the state and
    // makes it single-use.
    if (!states.delete(query.get('state') ?? '')) throw new Refusal('授权状态无效，请重新获取');
    const account = query.get('code') ?? '';
    const user = [...world.users.values()].find((one) => one.wechat === account);
    if (user) return { bound: true, ...signIn(user) };
    const temp_token = randomUUID();
    unbound.set(temp_token, account);
    return { bound: false, temp_token, nickname: '微信用户' };
  });

  api.open.post('/api/auth/wechat/bind-phone', ({ body }) => {
    const token = text(body.temp_token);
    // Only read here and deleted after the code check, so a mistyped number or code can be
    // corrected with the same token.
    const account = unbound.get(token);
    if (!account) throw new Refusal('授权已过期，请重新扫码');
    const phone = phoneOf(body.phone);
    // A number whose account has no WeChat yet is accepted: `register` then returns that account
    // and the link is added to it.
    if (byPhone(phone)?.wechat) throw new Refusal('该手机号已绑定其他微信');
    checkCode(phone, body.code);
    unbound.delete(token);
    const user = register(phone, body.invite_code);
    user.wechat = account;
    return signIn(user);
  });

  api.delete('/api/user/wechat', ({ user, body }) => {
    if (!user.wechat) throw new Refusal('尚未绑定微信');
    checkCode(user.phone, body.code);
    user.wechat = '';
  });
});
