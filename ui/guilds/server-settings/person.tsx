import type { ReactNode } from 'react';
import { Skeleton } from '../../kit/display/skeleton.tsx';
import { textOf } from '../../kit/record.ts';
import { AvatarRow } from '../../service/people/avatar-row.tsx';
import type { UserSummary } from '../../service/people/friend.ts';
import { UserAvatar } from '../../service/people/user-avatar.tsx';

export const PERSON_HEIGHT = 58;

export const matchesSearch = ({ nickname, user_id }: UserSummary, search: string): boolean =>
  textOf(nickname).includes(search) || textOf(user_id).includes(search);

/** A user in the member and ban lists. */
export function Person({ user, badge }: { user: UserSummary; badge?: ReactNode }) {
  return (
    <AvatarRow size={36} avatar={<UserAvatar userId={user.user_id} avatar={user.avatar} className="size-full" />}>
      <span className="min-w-0">
        <span className="flex items-center gap-1.5 text-body text-text">
          <span className="truncate">{textOf(user.nickname)}</span>
          {badge}
        </span>
        <span className="block text-hint text-muted">ID: {user.user_id}</span>
      </span>
    </AvatarRow>
  );
}

export function PeopleSkeleton() {
  return [1, 2, 3, 4, 5].map((key) => (
    <div key={key} className="flex shrink-0 items-center gap-3 px-3" style={{ height: PERSON_HEIGHT }}>
      <Skeleton round className="size-9" />
      <Skeleton className="h-3 w-32" />
    </div>
  ));
}
