import { type MouseEvent, type ReactNode, useState } from 'react';
import { AlertIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { MeritLevelBadge } from '../../service/guild/levels/merit-level-badge.tsx';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import type { ChatMessage } from '../formats/chat-message.ts';
import { SYSTEM_MESSAGE_AVATAR } from '../formats/system-notice.ts';
import { ImagePreviewOverlay } from './image-preview-overlay.tsx';
import { MessageBody } from './message-body.tsx';

export interface MessageBubbleProps {
  message: ChatMessage;
  /** Avatar, author, merit level and time. */
  showHeader?: boolean;
  /** Continues a message of the same author: no header, and the time shows on hover. */
  continuation?: boolean;
  /** Overrides the time shown on hover. */
  continuationTimestamp?: string;
  meritLevelName?: string;
  /** Highlights the message that is being replied to. */
  isHighlighted?: boolean;
  /** A `MessageToolbar`; mounted on the row's first hover or focus. */
  toolbar?: ReactNode;
  onContextMenu?: (event: MouseEvent<HTMLElement>) => void;
  /** Makes the avatar a button; `event.currentTarget.getBoundingClientRect()` gives its position. */
  onAvatarClick?: (event: MouseEvent<HTMLButtonElement>) => void;
  /** "channel" is for long group chats: larger text and no bubble background. */
  typography?: 'default' | 'channel';
  /** "right" for the user's own messages in a direct chat. */
  alignment?: 'left' | 'right';
  /** For narrow panels. */
  compactInvites?: boolean;
}

/** A conversation row for a message of any type. Date rows use `DateSeparator`. */
export function MessageBubble({
  message,
  showHeader = true,
  continuation = false,
  continuationTimestamp = message.timestamp,
  meritLevelName,
  isHighlighted = false,
  toolbar,
  onContextMenu,
  onAvatarClick,
  typography = 'default',
  alignment = 'left',
  compactInvites = false,
}: MessageBubbleProps) {
  const [preview, setPreview] = useState('');
  const [reached, setReached] = useState(false);
  const reach = toolbar && !reached ? () => setReached(true) : undefined;
  const isRight = alignment === 'right';
  const inChannel = typography === 'channel';
  const isInteractive = isHighlighted || Boolean(toolbar || onContextMenu);
  const ground = isHighlighted ? 'bg-accent/8' : isInteractive ? 'hover:bg-black/12' : '';

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the toolbar offers the same actions.
    <div
      onContextMenu={onContextMenu}
      onPointerEnter={reach}
      onFocus={reach}
      className={`group/row relative flex gap-4 px-5 ${isRight ? 'flex-row-reverse' : ''} ${ground}`}
    >
      {showHeader ? (
        <Avatar message={message} onClick={onAvatarClick} />
      ) : (
        continuation && (
          <time className="invisible w-10.5 shrink-0 pt-1 text-right text-[11px] leading-5 text-faint group-hover/row:visible">
            {continuationTimestamp}
          </time>
        )
      )}
      <div className={`flex min-w-0 grow flex-col ${isRight ? 'items-end' : 'items-start'}`}>
        {showHeader && (
          <header className={`flex max-w-full items-center gap-2 ${isRight ? 'flex-row-reverse' : ''}`}>
            <b className={`truncate ${inChannel ? 'text-lead font-medium' : 'font-bold'}`}>{message.author}</b>
            {meritLevelName && <MeritLevelBadge levelName={meritLevelName} size="message" />}
            <time className="shrink-0 text-hint text-faint">{message.timestamp}</time>
          </header>
        )}
        <MessageBody
          message={message}
          inChannel={inChannel}
          isRight={isRight}
          compactInvites={compactInvites}
          onPreview={setPreview}
        />
        {message.failed && (
          <span className="mt-0.5 flex items-center gap-1 text-hint text-danger-text">
            <AlertIcon className="size-3.5" />
            未发送
          </span>
        )}
      </div>
      {reached && toolbar}
      {preview && <ImagePreviewOverlay src={preview} onClose={() => setPreview('')} />}
    </div>
  );
}

function Avatar({ message, onClick }: { message: ChatMessage; onClick: MessageBubbleProps['onAvatarClick'] }) {
  const { type, author, avatar, senderUserId } = message;
  const size = 'size-10.5 shrink-0';
  if (type === 'system_notification') {
    return <Picture src={SYSTEM_MESSAGE_AVATAR} alt="系统通知" className={`${size} rounded-full`} />;
  }
  const picture = <UserAvatar userId={senderUserId} avatar={avatar} loading="eager" className={size} />;
  if (!onClick) return picture;
  return (
    <button
      type="button"
      aria-label={`查看${author || '用户'}资料`}
      onClick={(event) => {
        event.stopPropagation();
        onClick(event);
      }}
      className="shrink-0 self-start rounded-full"
    >
      {picture}
    </button>
  );
}
