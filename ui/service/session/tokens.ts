/** The stored session: a token pair shared by all desktop windows, or possibly held by one browser tab. */
import { desktop } from '../desktop.ts';
import { tellWindow } from '../window/window-events.ts';

const ACCESS = 'zovo_access_token';
const REFRESH = 'zovo_refresh_token';
const AUTO_LOGIN = 'zovo_auto_login';
/** The storage key of the chat credentials. */
export const IM_USERSIG_KEY = 'zovo_im_usersig';

const read = (key: string) => sessionStorage.getItem(key) || localStorage.getItem(key) || undefined;

export const getToken = () => read(ACCESS);
export const getRefreshToken = () => read(REFRESH);
export const hasToken = () => getToken() !== undefined;
/** Whether the user chose to stay signed in. */
export const isRemembered = () => localStorage.getItem(AUTO_LOGIN) === '1';
export function setRemembered(remember: boolean): void {
  if (remember) localStorage.setItem(AUTO_LOGIN, '1');
  else localStorage.removeItem(AUTO_LOGIN);
}

export function setTokens(accessToken: string, refreshToken: string, remember = false): void {
  // Desktop windows share one session, so it always goes to localStorage; quitting ends one that isn't remembered.
  const [home, other] = remember || desktop.auth ? [localStorage, sessionStorage] : [sessionStorage, localStorage];
  home.setItem(ACCESS, accessToken);
  home.setItem(REFRESH, refreshToken);
  removePair(other);
  setRemembered(remember);
  desktop.auth?.syncAuthToken(accessToken);
}

export function clearToken(): void {
  removePair(sessionStorage);
  removePair(localStorage);
  setRemembered(false);
  localStorage.removeItem(IM_USERSIG_KEY);
  desktop.auth?.syncAuthToken('');
  tellWindow('session:ended', undefined);
}

function removePair(storage: Storage): void {
  storage.removeItem(ACCESS);
  storage.removeItem(REFRESH);
}

/** The signed-in user's id, read from the access token. */
export function getCurrentUserId(): string | undefined {
  const [, payload, signature, ...rest] = getToken()?.split('.') ?? [];
  if (!payload || signature === undefined || rest.length > 0) return undefined;
  try {
    const { user_id } = JSON.parse(atob(payload.replaceAll('-', '+').replaceAll('_', '/')));
    return String(user_id ?? '') || undefined;
  } catch {
    return undefined;
  }
}
