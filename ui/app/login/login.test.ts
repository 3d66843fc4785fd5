// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { findObstacle, type LoginFields, normalizeInviteCode, sanitizeLoginRedirect } from './login.ts';

test.each([
  [' ab12cd ', 'AB12CD'],
  ['ab12c', undefined],
  ['ab-12c', undefined],
  [undefined, undefined],
])('the invite code of %j is %j', (value, code) => expect(normalizeInviteCode(value)).toBe(code));

test.each([
  ['/i/abc?x=1#y', '/i/abc?x=1#y'],
  ['//elsewhere.test', '/discover'],
  ['/\\elsewhere.test/i/abc', '/discover'],
  ['/\t/elsewhere.test', '/discover'],
  ['https://elsewhere.test', '/discover'],
  ['/login?redirect=%2Flogin', '/discover'],
  ['/./%6Cogin', '/discover'],
  [undefined, '/discover'],
])('after the login %j leads to %s', (value, path) => expect(sanitizeLoginRedirect(value)).toBe(path));

const full: LoginFields = { phone: '13800000000', code: '123456', password: 'secret', confirm: 'secret', agreed: true };

test.each([
  ['sms', 'sms', {}, undefined],
  ['sms', 'sms', { agreed: false, phone: '' }, '请先阅读并同意用户协议和隐私政策'],
  ['sms', 'sms', { code: '' }, '请输入手机号和验证码'],
  ['sms', 'account', { code: '' }, undefined],
  ['sms', 'account', { password: '' }, '请输入手机号和密码'],
  ['wechat-bind', 'sms', { phone: '' }, '请输入手机号和验证码'],
  ['reset-password', 'account', { agreed: false }, undefined],
  ['reset-password', 'account', { confirm: '' }, '请完整填写重置信息'],
  ['reset-password', 'account', { password: '12345', confirm: '1' }, '新密码至少 6 位'],
  ['reset-password', 'account', { confirm: 'secret2' }, '两次输入的新密码不一致'],
] as const)('%s (%s) with %j says %s', (mode, tab, changes, text) => {
  expect(findObstacle(mode, tab, { ...full, ...changes })).toBe(text);
});
