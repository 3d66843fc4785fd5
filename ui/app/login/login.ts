/** Validation and redirect rules of the login page. */
import { pageUrl, pathParts } from '../../kit/router.ts';

export const LOGIN_MODES = ['sms', 'wechat', 'wechat-bind', 'reset-password'] as const;
export type LoginMode = (typeof LOGIN_MODES)[number];

/** The form being shown; the "sms" mode has two tabs, for a code and for a password. */
export type LoginForm = 'sms' | 'account' | 'wechat-bind' | 'reset-password';

export interface LoginFields {
  phone: string;
  code: string;
  /** The new password, in the reset form. */
  password: string;
  confirm: string;
}

/** The validation message that blocks submitting, if any. */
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

/** Normalises an invite code from the page's URL. */
export function normalizeInviteCode(value = ''): string | undefined {
  const code = value.trim().toUpperCase();
  return /^[A-Z0-9]{6}$/.test(code) ? code : undefined;
}

/** The browser's redirect target after login: never another site or the login page itself. */
export function sanitizeLoginRedirect(value = ''): string {
  const path = value.trim();
  const url = path.startsWith('/') ? pageUrl(path) : undefined;
  if (!url || pathParts(url.pathname)[0]?.startsWith('login')) return '/discover';
  return url.pathname + url.search + url.hash;
}
