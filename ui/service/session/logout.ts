import { singleFlight, withTimeOut } from '../../kit/flow.ts';
import { textOf } from '../../kit/record.ts';
import { desktop } from '../desktop.ts';
import { postApiAuthLogout } from '../operations/auth.ts';
import { loadPreferences } from '../preferences/preferences.ts';
import { readStored, removeStored, writeStored } from '../storage.ts';
import { toast } from '../window/toast-store.ts';
import { sessionEnd } from './session-end.ts';
import { clearToken, isRemembered, setRemembered } from './tokens.ts';

const LOGOUT_LIMIT_MS = 5000;
/** The storage key of what the login page says first. */
const FAREWELL = 'zovo_farewell';

/**
 * Ends what needs the session (acceleration, voice, a recording), then the session itself, and shows the login. The
 * service can't prevent it, by refusing or by not answering. Resolves to false if acceleration can't be stopped; the
 * user has then been notified and stays signed in.
 */
export const logoutCurrentSession = singleFlight(async (): Promise<boolean> => {
  const remembered = isRemembered();
  // If the user quits or shuts down before this is finished, the next start must ask for the login.
  setRemembered(false);
  if (!desktop.auth) {
    sessionEnd.begin();
    await sessionEnd.finish('sign-out');
  } else if (!(await desktop.auth.prepareLogout())) {
    if (remembered) setRemembered(true);
    return false;
  }
  await withTimeOut(LOGOUT_LIMIT_MS, (signal) => postApiAuthLogout({ signal })).catch((error) =>
    console.warn('[Auth] logout 通知失败:', error),
  );
  clearToken();
  loadPreferences();
  if (desktop.auth) desktop.auth.logout();
  else location.assign('/login');
  return true;
});

/** Signs out after a change to the account. The login page repeats the message, since this window closes with its toast. */
export async function signOutSaying(message: string): Promise<void> {
  toast('success', message);
  writeStored(FAREWELL, message);
  if (!(await logoutCurrentSession())) removeStored(FAREWELL);
}

export function takeFarewell(): string {
  const message = textOf(readStored(FAREWELL));
  removeStored(FAREWELL);
  return message;
}
