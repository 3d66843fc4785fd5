/*
 * Declares the operations on the signed-in user's own account: profile, credentials, privacy
 * settings, identity checks, invite code, and notes about others. The user info is the one read
 * here with query options and a query key, so a change that affects it can be followed by a
 * refresh through that key. Several answers may be null or lack fields, which the types leave for
 * the caller to handle.
 */
import { del, get, mutationOf, optionsOf, post, put, queryKeyOf } from '../operation.ts';
import type { UserNote } from '../people/friend.ts';
import type { CurrentUser } from '../session/current-user.ts';
import type { IdCardCheckResult } from '../session/id-card.ts';

interface AccountDeletionRequest {
  /** When the deletion takes effect. */
  scheduled_at?: string;
}

/** Fields that are left out stay as they are. */
export interface ProfileUpdate {
  nickname?: string;
  bio?: string;
  avatar?: string;
  cover?: string;
  /**
   * Only these three values can be sent, whereas `UserSummary` reads the gender as a plain string.
   */
  gender?: 'unknown' | 'male' | 'female';
}

/**
 * Every field is optional when read, but the PUT takes `Required<PrivacyRecord>`: a caller that
 * changes one switch must send all five, with a value chosen for each one the service left out.
 */
export interface PrivacyRecord {
  show_activity_status?: boolean;
  allow_direct_messages?: boolean;
  add_friend_everyone?: boolean;
  add_friend_friends_of_friends?: boolean;
  add_friend_channel_members?: boolean;
}

export const postApiUserAccountDeletion = post<AccountDeletionRequest | null>()('/api/user/account/deletion');
export const getApiUserCredit = get()('/api/user/credit');
export const postApiUserCreditRecover = post()('/api/user/credit/recover');
export const postApiUserIdCardCheck = post<IdCardCheckResult | null, { name: string; idcard: string }>()(
  '/api/user/id-card/check',
);
export const getApiUserInfo = get<CurrentUser>()('/api/user/info');
export const getApiUserInfoOptions = optionsOf(getApiUserInfo);
export const getApiUserInfoQueryKey = queryKeyOf(getApiUserInfo);
export const postApiUserInvite = post<{ invite_code?: string; invite_link?: string }>()('/api/user/invite');
export const postApiUserInviteMutation = mutationOf(postApiUserInvite);
/**
 * Takes many user ids in one query, while the PUT below writes the note for a single user named in
 * the path.
 */
export const getApiUserNotes = get<UserNote[], { user_ids: number[] }>()('/api/user/notes');
export const putApiUserNotesByUserId = put<unknown, { note: string }>()('/api/user/notes/{user_id}');
export const putApiUserPassword = put<unknown, { old_password: string; new_password: string }>()('/api/user/password');
/**
 * Two codes go with the new number, one for the current phone and one for the new, so a caller
 * needs both before sending.
 */
export const putApiUserPhone = put<
  unknown,
  { new_phone: string; current_phone_code: string; new_phone_code: string }
>()('/api/user/phone');
export const putApiUserProfile = put<unknown, ProfileUpdate>()('/api/user/profile');
export const getApiUserSettingsPrivacy = get<PrivacyRecord | null>()('/api/user/settings/privacy');
export const putApiUserSettingsPrivacy = put<PrivacyRecord | null, Required<PrivacyRecord>>()(
  '/api/user/settings/privacy',
);
/**
 * The answer can be null and `verified` can be missing, so treat nothing but true as verified.
 */
export interface UniversityCheckResult {
  verified?: boolean;
  status?: string;
}
export const postApiUserUniversityCheck = post<
  UniversityCheckResult | null,
  { verification_code: string; school_name: string }
>()('/api/user/university/check');
export const deleteApiUserWechat = del<unknown, { code: string }>()('/api/user/wechat');
