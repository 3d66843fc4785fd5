/** The session that this window works with: the stored one, or the login's, which the desktop process hands over. */
import { singleFlight } from '../kit/flow.ts';
import { desktop } from '../service/desktop.ts';
import { loadPreferences } from '../service/preferences/preferences.ts';
import { getToken, hasToken, setTokens } from '../service/session/tokens.ts';

let inUse = false;
/** A session in use is no leftover of the last start. */
export const isSessionInUse = () => inUse;

/** Answers whether there is one. The tokens are handed out once, so pages in quick succession ask together. */
export const claimSession = singleFlight(async () => {
  const tokens = hasToken() ? null : await desktop.auth?.consumePendingTokens();
  if (tokens) {
    setTokens(tokens.access_token, tokens.refresh_token, tokens.auto_login);
    loadPreferences();
  } else if (hasToken()) {
    // After an automatic login nobody has told the desktop process, which needs it for acceleration.
    desktop.auth?.syncAuthToken(getToken() ?? '');
  }
  inUse = hasToken();
  return inUse;
});
