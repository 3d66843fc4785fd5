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
  /** The WeChat account that gets this phone number. */
  tempToken: string;
  inviteCode?: string;
}

/** Sends the form. A reset answers nothing, a login its session. */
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
 * Starts the session of a login's answer and hands it to the desktop process, which opens the main window; a browser
 * goes on by `leave`. An answer without both tokens changes nothing and gives false.
 */
export function completeLogin(answer: Partial<SignedIn>, autoLogin: boolean, leave: () => void): boolean {
  const { access_token, refresh_token, user } = answer;
  if (!access_token || !refresh_token) return false;
  setTokens(access_token, refresh_token, autoLogin);
  loadPreferences();
  // Nobody waits for it: the main window's own beat follows.
  postApiUsersPresence().catch(() => {});
  if (desktop.auth) {
    desktop.auth.loginSuccess({ access_token, refresh_token, auto_login: autoLogin });
    return true;
  }
  // Only the pages that follow have the cache in which the user stands.
  if (user) void import('../../service/session/current-user.ts').then(({ setUser }) => setUser(user));
  leave();
  return true;
}

/** In a browser: on to the page that was asked for, or home where there is no such page. */
export async function leaveLogin(router: Router, destination: string): Promise<void> {
  if (!(await router.replace(destination)) && router.get().pattern === '/login') await router.replace(HOME);
}
