/*
 * Draws one friend as a single button: avatar with presence dot, name, and a second line that
 * holds either the game being played or the last message. The row keeps no state. Everything it
 * shows comes from `entry`, and both mouse handlers hand that entry back with the event, so a
 * parent can share one pair of handlers between rows.
 */
import type { MouseEvent } from 'react';
import { GamepadIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { UnreadBadge } from '../../kit/display/unread-badge.tsx';
import { PresenceDot } from '../../messaging/conversations/presence-dot.tsx';
import { AvatarRow } from '../../service/people/avatar-row.tsx';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import type { FriendPanelEntry } from './friend-entries.ts';

interface FriendRowProps {
  entry: FriendPanelEntry;
  onClick: (event: MouseEvent, entry: FriendPanelEntry) => void;
  onContextMenu: (event: MouseEvent, entry: FriendPanelEntry) => void;
}

export function FriendRow({ entry, onClick, onContextMenu }: FriendRowProps) {
  // Any status other than 'online' dims the whole row, not just the dot.
  const online = entry.status === 'online';
  const avatar = (
    <>
      <UserAvatar userId={entry.id} avatar={entry.avatar} className="size-full" />
      <PresenceDot online={online} className="absolute right-0 bottom-0 size-2.5 ring-2 ring-panel" />
    </>
  );
  // The badge is positioned absolutely and takes up no room, so a nonzero unread count pads the
  // name on the right and a long name is cut off before it. A count of 0 or none leaves the name
  // its full width.
  return (
    <button
      type="button"
      onClick={(event) => onClick(event, entry)}
      onContextMenu={(event) => onContextMenu(event, entry)}
      className={`relative flex h-14 w-full items-center rounded-s pr-2.5 text-left transition hover:bg-hover/60 focus-visible:-outline-offset-2 ${online ? '' : 'opacity-40'}`}
    >
      <AvatarRow size={38} avatar={avatar} className="grow">
        <span className="min-w-0 grow">
          <span className={`block truncate font-medium ${entry.unread ? 'pr-8' : ''}`}>{entry.name}</span>
          {entry.playing ? (
            <span className="flex items-center gap-1 text-hint whitespace-nowrap text-faint">
              正在玩
              <Picture
                src={entry.gameIcon}
                fallback={<GamepadIcon className="size-3.5" />}
                className="size-3.5 shrink-0 rounded-[3px]"
              />
              <span className="truncate text-muted">{entry.playing}</span>
            </span>
          ) : (
            <span className="block truncate text-hint text-faint">{entry.lastMessage}</span>
          )}
        </span>
      </AvatarRow>
      <UnreadBadge count={entry.unread ?? 0} withShadow={false} className="absolute top-2 right-2.5" />
    </button>
  );
}
