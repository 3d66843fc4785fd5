import { type MouseEvent, memo } from 'react';
import { UnreadBadge } from '../../kit/display/unread-badge.tsx';
import { sameParts } from '../../kit/same-parts.ts';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import type { ConversationItem } from './conversation-list.ts';
import { PresenceDot } from './presence-dot.tsx';

interface ConversationRowProps {
  item: ConversationItem;
  selected: boolean;
  onSelect: (userId: string) => void;
  onAvatarClick: (item: ConversationItem, event: MouseEvent) => void;
}

const avatarPlace = 'absolute top-2 left-2.5 size-10 rounded-full';

/** A conversation in the list; its avatar shows the person, all the rest opens it. */
export const ConversationRow = memo(
  function ConversationRow({ item, selected, onSelect, onAvatarClick }: ConversationRowProps) {
    const { id, name, avatar, isSystem, status, lastMessage, unread } = item;
    const dimmed = status === 'offline' ? 'opacity-40' : '';
    return (
      <div className="group relative">
        <button
          type="button"
          aria-current={selected || undefined}
          onClick={() => onSelect(id)}
          className="flex h-14 w-full items-center gap-2 rounded-s pr-2.5 pl-15 text-left transition-colors group-hover:bg-hover/60 aria-current:bg-accent-soft"
        >
          <span className={`min-w-0 grow leading-snug ${dimmed}`}>
            <b className="block truncate font-medium">{name}</b>
            {lastMessage && <span className="block truncate text-hint text-muted">{lastMessage}</span>}
          </span>
          <UnreadBadge count={unread} withShadow={false} />
        </button>
        {isSystem ? (
          <img src={avatar} alt="" className={`pointer-events-none ${avatarPlace}`} />
        ) : (
          <button
            type="button"
            aria-label={`查看${name}资料`}
            onClick={(event) => onAvatarClick(item, event)}
            className={`${avatarPlace} ${dimmed}`}
          >
            <UserAvatar userId={id} avatar={avatar} className="size-full" />
            <PresenceDot
              online={status === 'online'}
              className="absolute right-0 bottom-0 size-2.5 ring-2 ring-panel"
            />
          </button>
        )}
      </div>
    );
  },
  (before, now) => sameParts({ ...before, item: 0 }, { ...now, item: 0 }) && sameParts(before.item, now.item),
);
