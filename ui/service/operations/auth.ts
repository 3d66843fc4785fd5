import { get, mutationOf, post } from '../operation.ts';
import type { CurrentUser } from '../session/current-user.ts';

/** The response of every login method. */
export interface SignedIn {
  access_token: string;
  refresh_token: string;
  user?: CurrentUser;
}

interface PhoneCode {
  phone: string;
  code: string;
}

export const postApiAuthLogout = post()('/api/auth/logout');
export const postApiAuthPasswordLogin = post<SignedIn, { phone: string; password: string }>()(
  '/api/auth/password/login',
  { open: true },
);
export const postApiAuthPasswordLoginMutation = mutationOf(postApiAuthPasswordLogin);
export const postApiAuthPasswordReset = post<unknown, PhoneCode & { new_password: string }>()(
  '/api/auth/password/reset',
  { open: true },
);
export const postApiAuthPasswordResetMutation = mutationOf(postApiAuthPasswordReset);
export const postApiAuthPasswordSet = post<unknown, { password: string }>()('/api/auth/password/set');
export const postApiAuthRefresh = post<unknown, unknown>()('/api/auth/refresh', { open: true });
export const postApiAuthSmsCurrent = post()('/api/auth/sms/current');
export const postApiAuthSmsLogin = post<SignedIn, PhoneCode & { invite_code?: string }>()('/api/auth/sms/login', {
  open: true,
});
export const postApiAuthSmsLoginMutation = mutationOf(postApiAuthSmsLogin);
export const postApiAuthSmsSend = post<unknown, { phone: string }>()('/api/auth/sms/send', { open: true });
export const postApiAuthSmsSendMutation = mutationOf(postApiAuthSmsSend);
export const postApiAuthWechatBindPhone = post<SignedIn, PhoneCode & { temp_token: string; invite_code?: string }>()(
  '/api/auth/wechat/bind-phone',
  { open: true },
);
export const postApiAuthWechatBindPhoneMutation = mutationOf(postApiAuthWechatBindPhone);
export const getApiAuthWechatCallback = get()('/api/auth/wechat/callback', { open: true });
export const getApiAuthWechatLoginConfig = get()('/api/auth/wechat/login-config', { open: true });
export const getApiAuthWechatUrl = get()('/api/auth/wechat/url', { open: true });
