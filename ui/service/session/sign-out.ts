import { withTimeOut } from '../../kit/flow.ts';
import { desktop } from '../desktop.ts';
import { postApiAuthLogout } from '../operations/auth.ts';
import { loadPreferences } from '../preferences/preferences.ts';
import { clearToken } from './tokens.ts';

const VOICE_MS = 3000;

interface SignOut {
  /** Given while there is a voice connection. */
  leaveVoice?: () => Promise<void>;
  /** Also when the service can't be told, which otherwise fails and leaves the user signed in. */
  regardless?: boolean;
}

/**
 * Ends the session on this machine: the login page follows. What still needs the session comes first, acceleration and
 * voice. Answers false when acceleration can't be stopped; the user has been told, and stays signed in.
 */
export async function signOut({ leaveVoice, regardless = false }: SignOut): Promise<boolean> {
  if (desktop.auth && !(await desktop.auth.prepareLogout())) return false;
  // The service drops a silent member by itself after a while.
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
