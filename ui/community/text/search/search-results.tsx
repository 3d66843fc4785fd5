// The result rows of a channel search.
import { memo } from 'react';
import type { ChatMessage } from '../../../messaging/formats/chat-message.ts';
import type { GuildMember } from '../../../service/guild/guild.ts';
import { AvatarRow } from '../../../service/people/avatar-row.tsx';
import { UserAvatar } from '../../../service/people/user-avatar.tsx';
import { memberDetails, messagePreview } from './channel-search.ts';

/**
 * The negative offset draws the focus outline inside the row, where a scrolling list can't cut it
 * off.
 */
const ROW = 'block w-full rounded-s text-left transition-colors -outline-offset-2 hover:bg-hover/60';

/** The height of a result with one line of preview. */
export const MESSAGE_RESULT_HEIGHT = 57;
/**
 * The third line, with the details, is drawn only if there are any: 68 with it, 58 without. The
 * virtual list and the row both take the height from here, so they can't disagree.
 */
export const memberResultHeight = (member: GuildMember) => (memberDetails(member).length > 0 ? 68 : 58);

interface MessageResultProps {
  message: ChatMessage;
  /**
   * An empty name counts as missing and is shown as "未知用户", because the row tests it with `||`.
   */
  author: string | undefined;
  onSelect: (id: string) => void;
}

/**
 * `memo` helps only while the message, the author and `onSelect` stay the same, so callers should
 * pass a stable callback.
 */
export const MessageResult = memo(function MessageResult({ message, author, onSelect }: MessageResultProps) {
  return (
    <button type="button" onClick={() => onSelect(message.id)} className={`${ROW} px-2.5 py-2`}>
      <span className="flex items-baseline justify-between gap-2">
        <b className="truncate font-medium">{author || '未知用户'}</b>
        {message.timestamp && <time className="shrink-0 text-hint text-faint">{message.timestamp}</time>}
      </span>
      <span className="line-clamp-2 text-note wrap-anywhere text-muted">{messagePreview(message)}</span>
    </button>
  );
});

interface MemberResultProps {
  member: GuildMember;
  onSelect: (id: string) => void;
}

export const MemberResult = memo(function MemberResult({ member, onSelect }: MemberResultProps) {
  // User ids may be numbers, but the callback and the avatar take a string. A missing id becomes
  // an empty string, not "undefined".
  const id = String(member.user_id ?? '');
  // Stays on one line and is truncated, since the fixed height leaves no room for a second line of
  // details.
  const details = memberDetails(member).join(' · ');
  return (
    <button
      type="button"
      onClick={() => onSelect(id)}
      style={{ height: memberResultHeight(member) }}
      className={`${ROW} pr-2.5`}
    >
      <AvatarRow size={36} avatar={<UserAvatar userId={id} avatar={member.avatar} className="size-full" />}>
        <span className="min-w-0">
          <b className="block truncate font-medium">{member.nickname || id}</b>
          <span className="block text-hint text-faint">ID {id}</span>
          {details && <span className="block truncate text-hint text-muted">{details}</span>}
        </span>
      </AvatarRow>
    </button>
  );
});
