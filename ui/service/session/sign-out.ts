import { withTimeOut } from '../../kit/flow.ts';
import { desktop } from '../desktop.ts';
import { postApiAuthLogout } from '../operations/auth.ts';
import { loadPreferences } from '../preferences/preferences.ts';
import { sessionEnd } from './session-end.ts';
import { clearToken } from './tokens.ts';

const LOGOUT_LIMIT_MS = 5000;

interface SignOut {
  /** Signs out even if the request fails or takes long; by default a failure leaves the user signed in. */
  regardless?: boolean;
}

/**
 * Ends what needs the session (acceleration, voice, a recording), then the session itself, and shows the login. Resolves
 * to false if acceleration can't be stopped; the user has then been notified and stays signed in.
 */
export async function signOut({ regardless = false }: SignOut = {}): Promise<boolean> {
  if (!desktop.auth) {
    sessionEnd.begin();
    await sessionEnd.finish('sign-out');
  } else if (!(await desktop.auth.prepareLogout())) return false;
  const request = regardless
    ? withTimeOut(LOGOUT_LIMIT_MS, (signal) => postApiAuthLogout({ signal }))
    : postApiAuthLogout();
  await request.catch((error) => {
    if (regardless) return;
    sessionEnd.cancel();
    throw error;
  });
  clearToken();
  loadPreferences();
  if (desktop.auth) desktop.auth.logout();
  else location.assign('/login');
  return true;
}
