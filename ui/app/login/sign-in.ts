import { desktop } from '../../service/desktop.ts';
import { postApiUsersPresence } from '../../service/operations/users.ts';
import { loadSoundPrefs } from '../../service/sound.ts';
import { setTokens } from '../../service/tokens.ts';
import { loadVoicePrefs } from '../../service/voice-prefs.ts';

/** What the service answers to a login, whichever way it took. */
export interface SignedIn {
  access_token: string;
  refresh_token: string;
}

/**
 * Starts the session of a login's answer and hands it to the desktop process, which opens the main window; a browser
 * goes on by `leave`. An answer without both tokens changes nothing and gives false.
 */
export function completeLogin(answer: Partial<SignedIn>, autoLogin: boolean, leave: () => void): boolean {
  const { access_token, refresh_token } = answer;
  if (!access_token || !refresh_token) return false;
  setTokens(access_token, refresh_token, autoLogin);
  loadSoundPrefs();
  loadVoicePrefs();
  // Nobody waits for it: the main window's own beat follows.
  postApiUsersPresence().catch(() => {});
  if (desktop.auth) desktop.auth.loginSuccess({ access_token, refresh_token, auto_login: autoLogin });
  else leave();
  return true;
}
