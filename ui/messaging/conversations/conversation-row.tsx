import { type MouseEvent, memo } from 'react';
import { Picture } from '../../kit/display/picture.tsx';
import { UnreadBadge } from '../../kit/display/unread-badge.tsx';
import { sameParts } from '../../kit/same-parts.ts';
import { AvatarRow } from '../../service/people/avatar-row.tsx';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import type { ConversationItem } from './conversation-list.ts';
import { PresenceDot } from './presence-dot.tsx';

interface ConversationRowProps {
  item: ConversationItem;
  selected: boolean;
  onSelect: (userId: string) => void;
  onAvatarClick: (item: ConversationItem, event: MouseEvent) => void;
}

/** Longer than a row can show. Truncated because the browser lays out even the clipped part of a text. */
const PREVIEW_LENGTH = 100;

/** A conversation in the list; the avatar opens the user's card, the rest of the row the conversation. */
export const ConversationRow = memo(
  function ConversationRow({ item, selected, onSelect, onAvatarClick }: ConversationRowProps) {
    const { id, name, avatar, isSystem, status, lastMessage, unread } = item;
    const dimmed = status === 'offline' ? 'opacity-40' : '';
    const portrait = isSystem ? (
      <Picture src={avatar} className="size-full rounded-full" />
    ) : (
      <button
        type="button"
        aria-label={`查看${name}资料`}
        onClick={(event) => onAvatarClick(item, event)}
        className={`relative z-1 block size-full rounded-full ${dimmed}`}
      >
        <UserAvatar userId={id} avatar={avatar} className="size-full" />
        <PresenceDot online={status === 'online'} className="absolute right-0 bottom-0 size-2.5 ring-2 ring-panel" />
      </button>
    );
    return (
      <AvatarRow
        size={40}
        avatar={portrait}
        className={`relative isolate rounded-s ${selected ? 'bg-accent-soft' : 'hover:bg-hover/60'}`}
      >
        <button
          type="button"
          aria-current={selected || undefined}
          onClick={() => onSelect(id)}
          className="flex min-w-0 grow items-center gap-2 self-stretch rounded-s pr-2.5 text-left after:absolute after:inset-0"
        >
          <span className={`min-w-0 grow leading-snug ${dimmed}`}>
            <b className="block truncate font-medium">{name}</b>
            {lastMessage && (
              <span className="block truncate text-hint text-muted">{lastMessage.slice(0, PREVIEW_LENGTH)}</span>
            )}
          </span>
          <UnreadBadge count={unread} withShadow={false} />
        </button>
      </AvatarRow>
    );
  },
  (before, now) => sameParts({ ...before, item: 0 }, { ...now, item: 0 }) && sameParts(before.item, now.item),
);
