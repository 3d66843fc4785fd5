import { differences } from '../../kit/differences.ts';
import { textOf } from '../../kit/record.ts';
import type { ProfileUpdate } from '../../service/operations/user.ts';
import {
  ACCOUNT_NICKNAME_MIN_LENGTH,
  countNicknameCharacters,
  NICKNAME_MAX_LENGTH,
  normalizeNickname,
} from '../../service/people/nickname.ts';
import type { CurrentUser } from '../../service/session/current-user.ts';

export type ProfileForm = Required<ProfileUpdate>;

export const BIO_MAX_LENGTH = 200;

/** Drops an emoji that the limit would cut in half. */
export const limitBio = (text: string): string => text.slice(0, BIO_MAX_LENGTH).replace(/[\ud800-\udbff]$/, '');

export const GENDER_OPTIONS = [
  { value: 'unknown', label: '保密' },
  { value: 'male', label: '男' },
  { value: 'female', label: '女' },
] as const;

export const profileFormOf = (user?: Partial<CurrentUser> | null): ProfileForm => ({
  nickname: textOf(user?.nickname),
  gender: user?.gender === 'male' || user?.gender === 'female' ? user.gender : 'unknown',
  avatar: textOf(user?.avatar),
  cover: textOf(user?.cover),
  bio: textOf(user?.bio),
});

/**
 * Builds the save request from the changed fields only, since the stored values may be outdated: another window or device
 * may have saved newer ones. Throws for a new nickname of invalid length; an unchanged one may predate that rule.
 */
export function profileUpdateOf({ nickname: typed, ...form }: ProfileForm, stored: ProfileForm): ProfileUpdate {
  const nickname = normalizeNickname(typed);
  const renamed = nickname !== normalizeNickname(stored.nickname);
  const length = countNicknameCharacters(nickname);
  if (renamed && (length < ACCOUNT_NICKNAME_MIN_LENGTH || length > NICKNAME_MAX_LENGTH))
    throw new Error(`昵称长度需为 ${ACCOUNT_NICKNAME_MIN_LENGTH}-${NICKNAME_MAX_LENGTH} 个字符`);
  return { ...differences(form, stored), ...(renamed && { nickname }) };
}
