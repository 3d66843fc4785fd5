/** The rules of the login page. */
import { pageUrl, pathParts } from '../../kit/router.ts';

export const LOGIN_MODES = ['sms', 'wechat', 'wechat-bind', 'reset-password'] as const;
export type LoginMode = (typeof LOGIN_MODES)[number];

/** What the form is for; the mode "sms" has two tabs, with a code and with a password. */
export type LoginForm = 'sms' | 'account' | 'wechat-bind' | 'reset-password';

export interface LoginFields {
  phone: string;
  code: string;
  /** In a reset the new one. */
  password: string;
  confirm: string;
}

/** What keeps the form from being sent, in words for the user. */
export function findObstacle(form: LoginForm, fields: LoginFields, agreed: boolean): string | undefined {
  const { phone, code, password, confirm } = fields;
  if (form === 'reset-password') {
    if (!phone || !code || !password || !confirm) return '请完整填写重置信息';
    if (password.length < 6) return '新密码至少 6 位';
    return password === confirm ? undefined : '两次输入的新密码不一致';
  }
  if (!agreed) return '请先阅读并同意用户协议和隐私政策';
  if (form === 'account') return phone && password ? undefined : '请输入手机号和密码';
  return phone && code ? undefined : '请输入手机号和验证码';
}

/** An invite code that came with the page's address. */
export function normalizeInviteCode(value = ''): string | undefined {
  const code = value.trim().toUpperCase();
  return /^[A-Z0-9]{6}$/.test(code) ? code : undefined;
}

/** Where a browser goes after the login: never to another site, never back here. */
export function sanitizeLoginRedirect(value = ''): string {
  const path = value.trim();
  const url = path.startsWith('/') ? pageUrl(path) : undefined;
  if (!url || pathParts(url.pathname)[0]?.startsWith('login')) return '/discover';
  return url.pathname + url.search + url.hash;
}
