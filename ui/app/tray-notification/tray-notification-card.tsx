/*
 * Draws the content of the tray pop-up: a title, one row per message card, an optional row for
 * friend requests and a button to ignore them. It is purely presentational, with its data coming
 * from the payload and each click passed to a callback. Both kinds of entry share one row
 * component, so they keep the same height.
 */
import type { ReactNode } from 'react';
import type { TrayCard, TrayNotificationPayload } from '../../../bridge/payloads.ts';
import { UsersIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { UserAvatar } from '../../service/people/user-avatar.tsx';

interface TrayNotificationCardProps {
  data: TrayNotificationPayload;
  /**
   * Receives the whole card, from which the caller can take the key.
   */
  onCardClick: (card: TrayCard) => void;
  onFriendRequestClick: () => void;
  onIgnore: () => void;
}

/** Light theme, like system notifications. The window height depends on these row heights: 42, 60 each, 38. */
export function TrayNotificationCard({ data, onCardClick, onFriendRequestClick, onIgnore }: TrayNotificationCardProps) {
  const { title, cards, friendRequestUnread } = data;
  // With two cards and a friend request the content is 42 + 3 × 60 + 38 = 260 pixels high. The
  // divider lines add nothing, as borders count towards a row's fixed height. An empty name or
  // text gets a placeholder, hence || and not ??. An avatar starting with "/" is shown directly as
  // a picture; other values go through UserAvatar with the user's ID.
  return (
    <main className="w-[280px] overflow-hidden rounded-m bg-text text-window outline -outline-offset-1 outline-black/10">
      <h1 className="truncate px-3.5 text-body leading-[42px] font-semibold">{title}</h1>
      <ul className="mx-2 divide-y divide-black/8 overflow-hidden rounded-s bg-white">
        {cards.map((card) => (
          <Row
            key={card.key}
            name={card.name || '新消息'}
            text={card.text || '点击查看消息'}
            unread={card.unread}
            onClick={() => onCardClick(card)}
          >
            {card.avatar.startsWith('/') ? (
              <Picture loading="eager" src={card.avatar} className="size-9 rounded-full" />
            ) : (
              <UserAvatar userId={card.userID} avatar={card.avatar} className="size-9" />
            )}
          </Row>
        ))}
        {friendRequestUnread > 0 && (
          <Row
            name="好友请求"
            text="有新的好友请求等待处理"
            unread={friendRequestUnread}
            onClick={onFriendRequestClick}
          >
            <span className="grid size-9 place-items-center rounded-full bg-accent/20 text-on-accent">
              <UsersIcon className="size-5" />
            </span>
          </Row>
        )}
      </ul>
      <button
        type="button"
        onClick={onIgnore}
        className="h-[38px] w-full text-note text-faint transition-colors hover:text-window"
      >
        忽略消息
      </button>
    </main>
  );
}

interface RowProps {
  name: string;
  text: string;
  /**
   * The badge is left out at 0 and capped above 99: 99 shows as "99", 100 as "99+".
   */
  unread: number;
  onClick: () => void;
  /** The row's picture. */
  children: ReactNode;
}

function Row({ name, text, unread, onClick, children }: RowProps) {
  // The fixed height of h-15 is 60 pixels and must match the window's calculation. Long names and
  // texts are cut off rather than wrapped, which needs min-w-0: a flex item otherwise refuses to
  // shrink below its content.
  return (
    <li className="h-15">
      <button
        type="button"
        onClick={onClick}
        className="flex size-full items-center gap-3.5 px-3 text-left transition-colors hover:bg-black/4 focus-visible:-outline-offset-2"
      >
        {children}
        <span className="min-w-0 flex-1">
          <b className="block truncate text-note font-semibold">{name}</b>
          <span className="block truncate text-hint text-faint">{text}</span>
        </span>
        {unread > 0 && (
          <span className="grid h-5.5 min-w-5.5 place-items-center rounded-full bg-danger px-1.5 text-hint font-semibold text-white tabular-nums">
            {unread > 99 ? '99+' : unread}
          </span>
        )}
      </button>
    </li>
  );
}
