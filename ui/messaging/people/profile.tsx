// Components shared by the pop-up card and the profile dialog.

import type { ReactNode } from 'react';
import { IconButton, type IconButtonProps } from '../../kit/controls/icon-button.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { ActivityIcon } from '../../service/people/activity.tsx';
import type { UserCardProfile } from '../../service/people/friend.ts';
import { DEFAULT_USER_COVER, userCoverUrl } from '../../service/pictures/cdn-url.ts';

/** The banner, with `children` in its top right corner. */
export function Cover({ cover, className, children }: { cover?: string; className: string; children?: ReactNode }) {
  // The picture fills the header, so `className` has to set the height. The header is positioned
  // because the corner with `children` is placed relative to it.
  return (
    <header className={`relative shrink-0 ${className}`}>
      <Picture src={userCoverUrl(cover?.trim())} fallback={DEFAULT_USER_COVER} className="size-full object-cover" />
      <div className="absolute top-3 right-3 flex items-center gap-2">{children}</div>
    </header>
  );
}

/** A button that stays visible on any picture. */
export const CoverButton = (button: IconButtonProps) => (
  <IconButton tip={false} {...button} className="bg-black/45 text-white enabled:hover:bg-black/65" />
);

interface IdentityProps {
  friend: UserCardProfile;
  uid?: string | number;
  /** Badges after the name. */
  children?: ReactNode;
}

/** The name, and below it the UID and the region, if known. */
export function Identity({ friend: { name, ipLocation }, uid, children }: IdentityProps) {
  // The second line is left out altogether if neither value is known, so it takes no space under
  // the name.
  return (
    <>
      <div className="mt-4 flex flex-wrap items-center gap-x-1.5">
        <h2 className="truncate text-title font-semibold select-text">{name}</h2>
        {children}
      </div>
      {(uid || ipLocation) && (
        <p className="flex gap-3 text-note text-muted select-text">
          {uid && <span>UID: {uid}</span>}
          {ipLocation && <span>IP属地: {ipLocation}</span>}
        </p>
      )}
    </>
  );
}

/**
 * The common frame of `Activity` and `Bio`. Its heading is one level below the person's name in
 * `Identity`.
 */
export function ProfileSection({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section>
      <h3 className="mb-1.5 text-hint text-faint">{title}</h3>
      {children}
    </section>
  );
}

/**
 * The keys are the values of `activityType`; a new type needs a heading here, because `Activity`
 * looks its title up by type.
 */
const headings = { playing: '正在玩游戏', listening: '正在听音乐', watching: '正在看视频' };

/**
 * Shows nothing without an activity name. The second line takes the first text that isn't empty:
 * the friend's own detail, then `withoutDetail`, then a general phrase. A listening friend with
 * neither gets '正在听中'.
 */
export function Activity({ friend, withoutDetail }: { friend: UserCardProfile; withoutDetail?: string }) {
  // `playing` holds the activity's name whatever the type, so it can be a song or a video as well.
  // A friend with a name but no type counts as playing a game.
  const { playing: name, activityType: type = 'playing', gameIcon: icon, gamePlayTime: detail } = friend;
  if (!name) return null;
  return (
    <ProfileSection title={headings[type]}>
      <div className="flex items-center gap-3 rounded-m bg-page p-2.5">
        <span className="grid size-11 shrink-0 place-items-center rounded-s bg-hover text-muted">
          <ActivityIcon activity={{ type, name, icon }} />
        </span>
        <div className="min-w-0">
          <p className="truncate font-medium">{name}</p>
          <p className="truncate text-hint text-muted">
            {detail || withoutDetail || (type === 'listening' ? '正在听中' : '正在游玩中')}
          </p>
        </div>
      </div>
    </ProfileSection>
  );
}

/**
 * Line breaks in the text are kept and long words wrap, so a bio can't widen the dialog. The muted
 * colour applies only to the placeholder for an empty bio.
 */
export const Bio = ({ text }: { text?: string }) => (
  <ProfileSection title="个人简介">
    <p className={`break-words whitespace-pre-wrap select-text ${text ? '' : 'text-muted'}`}>
      {text || '这个人很懒，什么都没写'}
    </p>
  </ProfileSection>
);
