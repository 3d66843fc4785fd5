import { del, get, mutationOf, optionsOf, post, put, queryKeyOf } from '../operation.ts';
import type { UserNote } from '../people/friend.ts';
import type { CurrentUser } from '../session/current-user.ts';
import type { IdCardCheckResult } from '../session/id-card.ts';

export const postApiUserAccountDeletion = post()('/api/user/account/deletion');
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
export const getApiUserNotes = get<UserNote[], { user_ids: number[] }>()('/api/user/notes');
export const putApiUserNotesByUserId = put<unknown, { note: string }>()('/api/user/notes/{user_id}');
export const putApiUserPassword = put<unknown, unknown>()('/api/user/password');
export const putApiUserPhone = put<unknown, unknown>()('/api/user/phone');
export const putApiUserProfile = put<unknown, unknown>()('/api/user/profile');
export const getApiUserSettingsPrivacy = get()('/api/user/settings/privacy');
export const putApiUserSettingsPrivacy = put<unknown, unknown>()('/api/user/settings/privacy');
export interface UniversityCheckResult {
  verified?: boolean;
  status?: string;
}
export const postApiUserUniversityCheck = post<
  UniversityCheckResult | null,
  { verification_code: string; school_name: string }
>()('/api/user/university/check');
export const deleteApiUserWechat = del<unknown, unknown>()('/api/user/wechat');
