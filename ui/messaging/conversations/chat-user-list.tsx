/*
 * Draws a list of users as cards in one or two columns, with the actions on each card supplied by
 * the caller. Callers turn user summaries into `ChatUser` values with `chatUser` and pass them to
 * `ChatUserList`, which groups them into virtual rows. Removed users stay for a moment as fading
 * cards, so the layout is built from the cards still shown and not directly from `users`.
 */
import type { ReactNode } from 'react';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { FailedState } from '../../kit/display/failed-state.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { Skeleton } from '../../kit/display/skeleton.tsx';
import { VirtualList } from '../../kit/display/virtual-list.tsx';
import { useLeaving } from '../../kit/layers/leaving.ts';
import { AvatarRow } from '../../service/people/avatar-row.tsx';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { avatarUrl } from '../../service/pictures/cdn-url.ts';

/** A user in one of the friends panel's lists. */
export interface ChatUser {
  id: string;
  avatar: string;
  name: string;
  /** Shown after "UID: ". */
  uid: string;
}

interface Summary {
  uid?: number;
  nickname?: string;
  avatar?: string;
}

/**
 * A missing or zero `uid` falls back to the id: `chatUser(12, { nickname: 'A' })` has id and uid
 * '12' and name 'A'. A third argument replaces the nickname as the name.
 */
export const chatUser = (id: number, { uid, nickname = '', avatar }: Summary, name = nickname): ChatUser => ({
  id: String(id),
  avatar: avatarUrl(avatar),
  name,
  uid: String(uid || id),
});

interface ChatUserListProps {
  /** Undefined while loading. */
  users: readonly ChatUser[] | undefined;
  /**
   * Counts only while `users` is undefined; a loaded list stays on screen even if this is set.
   */
  failed?: boolean;
  onRetry?: () => unknown;
  columns?: 1 | 2;
  /** Draws each row with a border and a green dot, for friends. */
  framed?: boolean;
  /** Renders a row's actions. */
  children: (user: ChatUser) => ReactNode;
}

/** How long a removed row stays, so that another row's button doesn't move under the pointer. */
const FAREWELL = 900;

export function ChatUserList({ users, failed, onRetry, columns = 2, framed = false, children }: ChatUserListProps) {
  // As a hook it must run before the early returns, so a list still loading counts as empty here.
  // The result includes users on their way out, so the empty state waits until the last of them
  // has gone.
  const cards = useLeaving(users ?? [], FAREWELL);
  if (!users) return failed ? <FailedState onRetry={onRetry} className="grow" /> : <SkeletonCards />;
  if (cards.length === 0) return <NobodyHere />;
  // Cuts the cards into rows: five cards in two columns give three rows, the last with one card.
  const rows = Array.from({ length: Math.ceil(cards.length / columns) }, (_, row) =>
    cards.slice(row * columns, (row + 1) * columns),
  );
  return (
    <VirtualList
      items={rows}
      itemKey={([first]) => first?.item.id ?? ''}
      rowHeight={80}
      className="min-h-0 grow px-5 py-2"
    >
      {(row) => (
        <div className={`grid gap-3 py-1.5 ${columns === 2 ? 'grid-cols-2' : ''}`}>
          {row.map(({ item, leaving }) => (
            <ChatUserRow key={item.id} user={item} framed={framed} leaving={leaving}>
              {children(item)}
            </ChatUserRow>
          ))}
        </div>
      )}
    </VirtualList>
  );
}

interface ChatUserRowProps {
  user: ChatUser;
  framed: boolean;
  leaving: boolean;
  children: ReactNode;
}

/**
 * A leaving card is inert, so its buttons can't be pressed again. Its fade takes 700 ms and ends
 * before the 900 ms stay does. At the default spacing the card's 68 pixels and the row's 12 of
 * padding make up the list's `rowHeight` of 80; change them together.
 */
function ChatUserRow({ user: { id, avatar, name, uid }, framed, leaving, children }: ChatUserRowProps) {
  return (
    <article
      aria-label={name}
      inert={leaving}
      className={`flex h-17 min-w-0 items-center gap-3 rounded-m pr-3 pl-0.5 transition-opacity duration-700 ${framed ? 'outline -outline-offset-1 outline-line' : 'bg-panel'} ${leaving ? 'opacity-0' : ''}`}
    >
      <AvatarRow
        size={40}
        className="grow"
        avatar={
          <>
            <UserAvatar userId={id} avatar={avatar} className="size-full" />
            {framed && <span className="absolute right-0 bottom-0 size-2.5 rounded-full bg-success ring-2 ring-page" />}
          </>
        }
      >
        <span className="min-w-0 leading-snug">
          <b className="block truncate font-medium">{name}</b>
          <span className="block truncate text-hint text-muted select-text">UID: {uid}</span>
        </span>
      </AvatarRow>
      <div className="flex shrink-0 items-center gap-1">{children}</div>
    </article>
  );
}

const NobodyHere = () => (
  <EmptyState
    icon={<Picture src="/images/chat/nobody.svg" className="mb-3 w-50" />}
    title="列表里没有任何人"
    className="grow pb-20"
  />
);

/**
 * The padding of 14 pixels equals the list's 8 plus a row's 6, so two-column cards appear where
 * their placeholders were.
 */
const SkeletonCards = () => (
  <div className="grid grid-cols-2 gap-3 px-5 py-3.5">
    {['a', 'b', 'c', 'd', 'e', 'f'].map((card) => (
      <div key={card} className="flex h-17 items-center gap-3 px-3">
        <Skeleton round className="size-10" />
        <div className="grid grow gap-2">
          <Skeleton className="h-3 w-20" />
          <Skeleton className="h-2.5 w-28" />
        </div>
      </div>
    ))}
  </div>
);
