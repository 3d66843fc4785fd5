import type { Router } from '../../kit/router.ts';
import { answerOf } from '../../service/client.ts';
import { desktop } from '../../service/desktop.ts';
import {
  postApiAuthPasswordLogin,
  postApiAuthPasswordReset,
  postApiAuthSmsLogin,
  postApiAuthWechatBindPhone,
  type SignedIn,
} from '../../service/operations/auth.ts';
import { postApiUsersPresence } from '../../service/operations/users.ts';
import { loadPreferences } from '../../service/preferences/preferences.ts';
import { setTokens } from '../../service/session/tokens.ts';
import { HOME } from '../route-class.ts';
import type { LoginFields, LoginForm } from './login.ts';

interface Carried {
  /** Identifies the WeChat account to bind to this phone number. */
  tempToken: string;
  inviteCode?: string;
}

/** Submits the form. A login returns its session, a password reset nothing. */
export async function sendLogin(
  form: LoginForm,
  { phone, code, password }: LoginFields,
  { tempToken, inviteCode }: Carried,
): Promise<Partial<SignedIn>> {
  switch (form) {
    case 'sms':
      return answerOf(postApiAuthSmsLogin({ body: { phone, code, invite_code: inviteCode } }));
    case 'account':
      return answerOf(postApiAuthPasswordLogin({ body: { phone, password } }));
    case 'wechat-bind': {
      const body = { phone, code, temp_token: tempToken, invite_code: inviteCode };
      return answerOf(postApiAuthWechatBindPhone({ body }));
    }
    case 'reset-password':
      await answerOf(postApiAuthPasswordReset({ body: { phone, code, new_password: password } }));
      return {};
  }
}

/**
 * Stores the session of a login response and passes it to the main process, which opens the main window; in a browser,
 * calls `leave`. Returns false and changes nothing if either token is missing.
 */
export function completeLogin(answer: Partial<SignedIn>, autoLogin: boolean, leave: () => void): boolean {
  const { access_token, refresh_token, user } = answer;
  if (!access_token || !refresh_token) return false;
  setTokens(access_token, refresh_token, autoLogin);
  loadPreferences();
  // Not awaited: the main window sends its own presence heartbeat soon after.
  postApiUsersPresence().catch(() => {});
  if (desktop.auth) {
    desktop.auth.loginSuccess({ access_token, refresh_token, auto_login: autoLogin });
    return true;
  }
  // Imported lazily: only the pages after the login load the query cache.
  if (user) void import('../../service/session/current-user.ts').then(({ setUser }) => setUser(user));
  leave();
  return true;
}

/** In a browser: navigates to the requested page, or home if there is no such page. */
export async function leaveLogin(router: Router, destination: string): Promise<void> {
  if (!(await router.replace(destination)) && router.get().pattern === '/login') await router.replace(HOME);
}
