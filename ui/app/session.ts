/** This window's session: the stored one, or the one that the main process hands over from the login. */
import { singleFlight } from '../kit/flow.ts';
import { desktop } from '../service/desktop.ts';
import { loadPreferences } from '../service/preferences/preferences.ts';
import { getToken, hasToken, setTokens } from '../service/session/tokens.ts';

let inUse = false;
/** Distinguishes an active session from one left over from the previous start. */
export const isSessionInUse = () => inUse;

/** Resolves to whether there is a session. The tokens are handed out once, so concurrent calls share one request. */
export const claimSession = singleFlight(async () => {
  const tokens = hasToken() ? null : await desktop.auth?.consumePendingTokens();
  if (tokens) {
    setTokens(tokens.access_token, tokens.refresh_token, tokens.auto_login);
    loadPreferences();
  } else if (hasToken()) {
    // After an automatic login the main process doesn't have the token yet, and needs it for acceleration.
    desktop.auth?.syncAuthToken(getToken() ?? '');
  }
  inUse = hasToken();
  return inUse;
});
