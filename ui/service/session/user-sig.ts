// The user's signed credentials for the chat and voice SDKs, stored for all windows.
import { singleFlight } from '../../kit/flow.ts';
import { getApiVoiceUserSig } from '../operations/voice.ts';
import { readStored, writeStored } from '../storage.ts';
import { getCurrentUserId, IM_USERSIG_KEY } from './tokens.ts';

export interface UserSigCredentials {
  sdk_app_id: number;
  user_id: string;
  user_sig: string;
  /** 0 when the service omits it. */
  expire_seconds: number;
}

const HOUR = 3_600_000;

/** The stored record, if it is the current user's: a previous user's credentials must not be reused. */
function ownRecord(): (UserSigCredentials & { expires_at: number }) | undefined {
  const record = readStored(IM_USERSIG_KEY) as (UserSigCredentials & { expires_at: number }) | null | undefined;
  const owner = getCurrentUserId();
  return owner && String(record?.user_id) === owner ? (record ?? undefined) : undefined;
}

function getCachedUserSig(): UserSigCredentials | undefined {
  const record = ownRecord();
  if (!record) return undefined;
  const { expires_at, ...credentials } = record;
  if (Date.now() < expires_at) return credentials;
  clearCachedUserSig();
  return undefined;
}

const clearCachedUserSig = () => localStorage.removeItem(IM_USERSIG_KEY);

/** Several screens and the voice engine may ask at the same moment: one request serves them. */
const fetchOnce = singleFlight(async (owner: string | undefined): Promise<UserSigCredentials> => {
  const { sdk_app_id, user_id, user_sig, expire_seconds } = (await getApiVoiceUserSig()).data.data ?? {};
  if (!sdk_app_id || !user_id || !user_sig) throw new Error('UserSig 数据不完整');
  const credentials = {
    sdk_app_id: Number(sdk_app_id),
    user_id: String(user_id),
    user_sig,
    expire_seconds: Number(expire_seconds) || 0,
  };
  // Don't store the credentials if the user has signed out meanwhile.
  if (getCurrentUserId() !== owner) return credentials;
  const lifetime = credentials.expire_seconds > 0 ? credentials.expire_seconds : 86_400;
  // Expire an hour early, so that no login uses credentials that are about to expire.
  writeStored(IM_USERSIG_KEY, { ...credentials, expires_at: Date.now() + lifetime * 1000 - HOUR });
  return credentials;
});
const fetchFreshUserSig = () => fetchOnce(getCurrentUserId());

export const UserSigCache = {
  getCachedUserSig,
  clearCachedUserSig,
  fetchFreshUserSig,

  async ensureUserSig(): Promise<{ sig: UserSigCredentials; fromCache: boolean }> {
    const cached = getCachedUserSig();
    return cached ? { sig: cached, fromCache: true } : { sig: await fetchFreshUserSig(), fromCache: false };
  },

  /** Whether less than half a day is left. */
  shouldRefreshUserSig: () => !((ownRecord()?.expires_at ?? 0) - Date.now() >= 12 * HOUR),
};
