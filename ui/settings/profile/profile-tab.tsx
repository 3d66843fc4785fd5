/*
 * Shows and edits the user's own profile: nickname, gender, avatar, cover and introduction. The
 * cached user becomes the baseline, `useTabForm` holds the edits against it, and the inputs, the
 * radios and finished uploads all go through `edit`, so the card preview beside them follows each
 * change. Saving sends just the differences, writes them into the cached user and then has the
 * user read again. An uploaded picture is stored at once, but the profile refers to it only after
 * a save.
 */
import { useState } from 'react';
import { useLimitedInput } from '../../kit/controls/behaviour/limited-input.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { Radio } from '../../kit/controls/radio.tsx';
import { SettingRow } from '../../kit/controls/setting-row.tsx';
import { CountedTextArea } from '../../kit/controls/text-area.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { answerOf } from '../../service/client.ts';
import { getApiUserInfoQueryKey, putApiUserProfile } from '../../service/operations/user.ts';
import {
  countNicknameCharacters,
  limitNicknameCharacters,
  NICKNAME_MAX_LENGTH,
} from '../../service/people/nickname.ts';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { DEFAULT_USER_COVER, userCoverUrl } from '../../service/pictures/cdn-url.ts';
import { pickImage } from '../../service/pictures/pick-image.ts';
import { uploadStorageFile } from '../../service/pictures/upload.ts';
import { queryClient } from '../../service/query-client.ts';
import { useUser, useUserActions } from '../../service/session/current-user.ts';
import { withToast } from '../../service/window/with-toast.ts';
import { Section } from '../parts/section.tsx';
import { type SettingsTabProps, useTabForm } from '../use-tab-form.ts';
import { ActivitySection } from './activity-section.tsx';
import { CardPreview } from './card-preview.tsx';
import {
  BIO_MAX_LENGTH,
  GENDER_OPTIONS,
  limitBio,
  type ProfileForm,
  profileFormOf,
  profileUpdateOf,
} from './profile-form.ts';

export function ProfileTab(tab: SettingsTabProps) {
  const { data: user } = useUser();
  const { invalidateUser } = useUserActions();
  // Derived again on each render, so a refetched user, for example with an avatar changed on
  // another device, moves the baseline under the edits.
  const baseline = profileFormOf(user);

  const saveProfile = async (values: ProfileForm) => {
    // Outside the try: a new nickname of invalid length throws here, before a request is sent and
    // without a refetch.
    const body = profileUpdateOf(values, baseline);
    try {
      await answerOf(putApiUserProfile({ body }));
      // Merging only the sent fields brings the baseline up to the saved values without waiting
      // for the refetch, and keeps newer values of the other fields. With no user cached the
      // updater returns undefined, and React Query leaves the cache as it is.
      queryClient.setQueryData(
        getApiUserInfoQueryKey(),
        (cached) => cached?.data && { ...cached, data: { ...cached.data, ...body } },
      );
    } finally {
      // After a failure too: if only the answer was lost, the values are stored.
      void invalidateUser();
    }
  };
  const { form, edit } = useTabForm(tab, {
    name: 'profile',
    baseline,
    save: saveProfile,
    failureText: '保存失败，请稍后重试',
  });
  const nicknameInput = useLimitedInput(limitNicknameCharacters, (nickname) => edit({ nickname }));
  const bioInput = useLimitedInput(limitBio, (bio) => edit({ bio }));

  // One flag for both pictures: while either one uploads, both buttons are disabled and show the
  // progress text.
  const [uploading, setUploading] = useState(false);
  const uploadProfileImage = (field: 'avatar' | 'cover') =>
    withToast({ failed: '图片上传失败，请稍后重试' }, async () => {
      const file = await pickImage();
      // Returning before `setUploading` leaves the buttons usable when no file was picked.
      if (!file) return;
      setUploading(true);
      const upload = uploadStorageFile(file, field === 'avatar' ? 'avatar' : 'banner');
      // The flag is cleared on failure too, or both buttons would stay disabled; the rejection
      // still reaches `withToast`, and the form keeps its old picture. On success only the object
      // key enters the form.
      edit({ [field]: (await upload.finally(() => setUploading(false))).objectKey });
    });
  const uploadButton = (field: 'avatar' | 'cover', text: string) => (
    <Button disabled={uploading} onClick={() => uploadProfileImage(field)} className="w-23 px-0">
      {uploading ? '上传中…' : text}
    </Button>
  );

  // Counted in characters, not UTF-16 units: ten emoji have a string length of 20 but count as 10,
  // which is within the limit.
  const length = countNicknameCharacters(form.nickname);
  // This only colours the counter and shows the hint. Whether a save is accepted is decided in
  // `profileUpdateOf`, which lets an unchanged long nickname pass.
  const tooLong = length > NICKNAME_MAX_LENGTH;
  return (
    <>
      <Section>
        <div className="flex items-start gap-7.5">
          <div className="grid min-w-0 grow grid-cols-1 gap-4">
            <div>
              <Field
                label="用户名"
                value={form.nickname}
                {...nicknameInput}
                end={
                  <span className={`text-hint tabular-nums ${tooLong ? 'text-warning' : 'text-faint'}`}>
                    {length}/{NICKNAME_MAX_LENGTH}
                  </span>
                }
              />
              {/* Warn only for the stored nickname: text in IME composition can exceed the limit too. */}
              {tooLong && form.nickname === baseline.nickname && (
                <p className="mt-1 text-hint text-warning">
                  当前昵称超过新规则，修改时请控制在 {NICKNAME_MAX_LENGTH} 个字符以内
                </p>
              )}
            </div>
            <fieldset>
              <legend className="mb-1.5 text-note text-muted">性别</legend>
              <div className="grid grid-cols-3 gap-2">
                {GENDER_OPTIONS.map(({ value, label }) => (
                  <Radio
                    key={value}
                    name="gender"
                    checked={form.gender === value}
                    onSelect={() => edit({ gender: value })}
                    card
                    className="h-10 gap-2 rounded-s px-3 py-0 whitespace-nowrap"
                  >
                    {label}
                  </Radio>
                ))}
              </div>
            </fieldset>
            <div>
              <SettingRow title="个人头像">
                <div className="flex shrink-0 items-center gap-4">
                  {uploadButton('avatar', '更改头像')}
                  <UserAvatar userId={user?.id} avatar={form.avatar} alt="头像" className="mx-3 size-12" />
                </div>
              </SettingRow>
              <SettingRow title="个人名片封面">
                <div className="flex shrink-0 items-center gap-4">
                  {uploadButton('cover', '更改封面')}
                  <Picture
                    src={userCoverUrl(form.cover)}
                    fallback={DEFAULT_USER_COVER}
                    alt="封面预览"
                    className="h-10 w-18 rounded-s object-cover"
                  />
                </div>
              </SettingRow>
            </div>
            <CountedTextArea
              label="个人简介"
              placeholder="还没有编写介绍"
              rows={4}
              value={form.bio}
              {...bioInput}
              limit={BIO_MAX_LENGTH}
            />
          </div>
          <CardPreview form={form} user={user} />
        </div>
      </Section>
      <ActivitySection />
    </>
  );
}
