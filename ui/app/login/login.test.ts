// @vitest-environment happy-dom
import { describe, expect, test } from 'vitest';
import { openRouter } from '../../kit/router.ts';
import { findObstacle, type LoginFields, normalizeInviteCode, sanitizeLoginRedirect } from './login.ts';
import { leaveLogin } from './sign-in.ts';

describe('login rules', () => {
  // Once trimmed and upper-cased, a code must be exactly six letters or digits, so five characters
  // or a hyphen give undefined. A missing value defaults to an empty string, which fails the same
  // pattern.
  test.each([
    [' ab12cd ', 'AB12CD'],
    ['ab12c', undefined],
    ['ab-12c', undefined],
    [undefined, undefined],
  ])('the invite code of %j is %j', (value, code) => expect(normalizeInviteCode(value)).toBe(code));

  // A leading slash alone doesn't prove that a path stays on this site: URL parsing reads a
  // backslash as a slash and drops tabs, so both variants name another host. "/./%6Cogin" is the
  // login page once the dot segment is removed and %6C is decoded to "l".
  test.each([
    ['/i/abc?x=1#y', '/i/abc?x=1#y'],
    ['//elsewhere.test', '/discover'],
    ['/\\elsewhere.test/i/abc', '/discover'],
    ['/\t/elsewhere.test', '/discover'],
    ['https://elsewhere.test', '/discover'],
    ['/login?redirect=%2Flogin', '/discover'],
    ['/./%6Cogin', '/discover'],
    [undefined, '/discover'],
  ])('the redirect %j is sanitised to %s', (value, path) => expect(sanitizeLoginRedirect(value)).toBe(path));

  test.each([
    ['/cdk', '/cdk'],
    ['/no-such-page', '/discover'],
  ])('leaving the login for %s ends at %s', async (destination, path) => {
    // Set before the router opens, because leaveLogin falls back to HOME only while the current
    // pattern is still /login.
    history.replaceState(null, '', '/login');
    const load = async () => ({ default: () => null });
    // The table needs /discover as the target of the fallback, and must lack /no-such-page for the
    // second row to test it.
    const entries = ['/login', '/discover', '/cdk'].map((pattern) => ({ pattern, load }));
    const router = await openRouter(entries, '/discover');
    await leaveLogin(router, destination);
    router.close();
    expect(router.get().path).toBe(path);
  });

  // A complete, valid form. Each row below overrides only the fields it names, so its message can
  // be traced to them.
  const full: LoginFields = { phone: '13800000000', code: '123456', password: 'secret', confirm: 'secret' };

  // Some rows break two rules to fix their order: a missing agreement is reported before an empty
  // phone number, and a five-character password before its mismatch with "1". The reset form
  // ignores the agreement.
  test.each([
    ['sms', {}, true, undefined],
    ['sms', { phone: '' }, false, '请先阅读并同意用户协议和隐私政策'],
    ['sms', { code: '' }, true, '请输入手机号和验证码'],
    ['account', { code: '' }, true, undefined],
    ['account', { password: '' }, true, '请输入手机号和密码'],
    ['wechat-bind', { phone: '' }, true, '请输入手机号和验证码'],
    ['reset-password', {}, false, undefined],
    ['reset-password', { confirm: '' }, true, '请完整填写重置信息'],
    ['reset-password', { password: '12345', confirm: '1' }, true, '新密码至少 6 位'],
    ['reset-password', { confirm: 'secret2' }, true, '两次输入的新密码不一致'],
  ] as const)('the form %s with %j, agreed %s: %s', (form, changes, agreed, text) => {
    expect(findObstacle(form, { ...full, ...changes }, agreed)).toBe(text);
  });
});
