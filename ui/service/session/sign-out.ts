import { withTimeOut } from '../../kit/flow.ts';
import { desktop } from '../desktop.ts';
import { postApiAuthLogout } from '../operations/auth.ts';
import { loadPreferences } from '../preferences/preferences.ts';
import { clearToken } from './tokens.ts';

const VOICE_MS = 3000;

interface SignOut {
  /** Pass while there is a voice connection. */
  leaveVoice?: () => Promise<void>;
  /** Signs out even if the request fails; by default a failure leaves the user signed in. */
  regardless?: boolean;
}

/**
 * Stops acceleration and leaves voice, which both need the session, then ends it and shows the login. Resolves to false
 * if acceleration can't be stopped; the user has then been notified and stays signed in.
 */
export async function signOut({ leaveVoice, regardless = false }: SignOut): Promise<boolean> {
  if (desktop.auth && !(await desktop.auth.prepareLogout())) return false;
  // A failure is ignored: the service times out inactive members.
  if (leaveVoice) await withTimeOut(VOICE_MS, leaveVoice).catch(() => {});
  await postApiAuthLogout().catch((error) => {
    if (!regardless) throw error;
  });
  clearToken();
  loadPreferences();
  if (desktop.auth) desktop.auth.logout();
  else location.assign('/login');
  return true;
}
