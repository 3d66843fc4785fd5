/*
 * Draws the profile card from the form's unsaved values, so edits to the cover, avatar, nickname,
 * gender or bio show up at once. Only the ids come from the current user, and it changes nothing
 * itself.
 */
import { CameraIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { GenderSign } from '../../service/people/gender-sign.tsx';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { DEFAULT_USER_COVER, userCoverUrl } from '../../service/pictures/cdn-url.ts';
import type { CurrentUser } from '../../service/session/current-user.ts';
import type { ProfileForm } from './profile-form.ts';

/** The profile card as others would see it after a save. */
export function CardPreview({ form, user }: { form: ProfileForm; user?: CurrentUser }) {
  return (
    <figure aria-label="名片预览" className="w-52 shrink-0 overflow-hidden rounded-l bg-raised @min-[660px]:w-75">
      <Picture
        src={userCoverUrl(form.cover)}
        fallback={DEFAULT_USER_COVER}
        className="h-30 w-full object-cover mask-b-from-30%"
      />
      <div className="-mt-10 px-6">
        <div className="relative size-16 rounded-full ring-4 ring-raised">
          <UserAvatar userId={user?.id} avatar={form.avatar} className="size-full" />
          <CameraIcon className="absolute -right-0.5 -bottom-0.5 size-6 rounded-full bg-hover p-1 text-muted ring-2 ring-raised" />
        </div>
        <p className="mt-5 flex items-center gap-1.5 text-title font-semibold">
          <span className="truncate">{form.nickname || '未设置'}</span>
          <GenderSign gender={form.gender} />
        </p>
        <p className="text-hint text-muted select-text">UID: {user?.uid ?? user?.id}</p>
        <p className="mt-4 border-line border-t pt-4 text-hint text-muted">个人简介</p>
        <p
          className={`-mt-1 max-h-53 overflow-y-auto pt-2 pb-6 text-note whitespace-pre-wrap wrap-anywhere fade-ends ${form.bio ? '' : 'text-muted'}`}
        >
          {form.bio || '还没有编写介绍'}
        </p>
      </div>
    </figure>
  );
}
