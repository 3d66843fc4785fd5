/*
 * Chooses the view for a message by its type. A text message is examined further: a game card or a
 * companion share replaces the text, and anything else is drawn as Markdown. A picture reports its
 * source through the preview callback, so the overlay belongs to the caller. The component is
 * memoized, which only helps while the caller passes the same message object and a stable
 * callback.
 */
import { memo, type ReactNode } from 'react';
import { useOpenInMain } from '../../service/window/open-in-main.ts';
import type { ChatMessage } from '../formats/chat-message.ts';
import { buildCompanionSharePath, extractCompanionShare } from '../formats/companion-share.ts';
import { messagePlainText, parseGameCard } from '../formats/game-card.ts';
import { CompanionShareCard } from './cards/companion-share-card.tsx';
import { ExpiredInviteCard } from './cards/expired-invite-card.tsx';
import { FileCardContent } from './cards/file-card-content.tsx';
import { GameIdCard } from './cards/game-id-card.tsx';
import { InviteLinkCard } from './cards/invite-link-card.tsx';
import { SystemNotificationCard } from './cards/system-notification-card.tsx';
import { MessageImage } from './message-image.tsx';
import { MessageText } from './message-text.tsx';

interface MessageBodyProps {
  message: ChatMessage;
  inChannel: boolean;
  isRight: boolean;
  compactInvites: boolean;
  onPreview: (src: string) => void;
}

/** A message's content, by message type. */
export const MessageBody = memo(function MessageBody({
  message,
  compactInvites,
  ...text
}: MessageBodyProps): ReactNode {
  // A type without a case returns undefined, which React draws as nothing.
  switch (message.type) {
    case 'text':
      return <Text message={message} {...text} />;
    case 'image':
      return (
        message.imageUrl && <MessageImage src={message.imageUrl} ratio={ratioOf(message)} onPreview={text.onPreview} />
      );
    case 'invite':
      return <ExpiredInviteCard message={message} compact={compactInvites} />;
    case 'invite_link':
      return <InviteLinkCard message={message} compact={compactInvites} />;
    case 'file':
      return <FileCardContent message={message} />;
    case 'system_notification':
      return <SystemNotificationCard message={message} />;
  }
});

/** The aspect ratio, from the image sizes that the chat SDK reports. */
function ratioOf({ imageUrl, rawIMMessage }: ChatMessage): number | undefined {
  // The payload's shape is only asserted here, so each field is optional and checked before use.
  const sizes = rawIMMessage?.payload?.imageInfoArray as
    | { url?: string; width?: number; height?: number }[]
    | undefined;
  // Only the entry whose URL equals the shown image counts, as the list can hold several sizes. A
  // missing entry or side becomes 0 and yields no ratio, where a plain division could give NaN or
  // Infinity. A picture of 800 by 600 gives about 1.33.
  const { width = 0, height = 0 } = sizes?.find(({ url }) => url === imageUrl) ?? {};
  return width > 0 && height > 0 ? width / height : undefined;
}

function Text({ message, inChannel, isRight, onPreview }: Omit<MessageBodyProps, 'compactInvites'>) {
  // The hook stays above the early return for cards, because React needs the same hooks on each
  // render.
  const openInMain = useOpenInMain();
  const { content = '', isMine = false, replyToId, replyToAuthor, replyToContent = '' } = message;
  const card = parseGameCard(content);
  // The share is looked up only when there is no game card, so at most one card is drawn.
  const share = card ? undefined : extractCompanionShare(content);
  // Without a reply id this value is falsy and draws nothing. The quoted text is reduced to plain
  // text and cut to one line; it is shown above cards as well as above text.
  const quote = replyToId && (
    <blockquote className="my-1 max-w-full truncate border-l-3 border-white/25 pl-2 text-left text-hint text-white/60">
      {replyToAuthor && `${replyToAuthor}：`}
      {messagePlainText(replyToContent)}
    </blockquote>
  );
  if (card || share) {
    return (
      <>
        {quote}
        {card && <GameIdCard card={card} />}
        {share && (
          <CompanionShareCard
            coachId={share.coachId}
            isOwn={isMine}
            onOpen={(coachId) => openInMain(buildCompanionSharePath(coachId))}
          />
        )}
      </>
    );
  }
  const plain = 'max-w-full text-lead leading-5.75';
  // The corner on the sender's side is less rounded. Channel messages use the plain style instead,
  // so alignment doesn't affect their text.
  const bubble = `mt-1 max-w-[min(100%,420px)] rounded-[14px] px-3.5 py-1 leading-5 ${isRight ? 'rounded-tr-[4px] bg-accent/30' : 'rounded-tl-[4px] bg-raised'}`;
  return (
    <div className={`text-left wrap-anywhere select-text ${inChannel ? plain : bubble}`}>
      {quote}
      <MessageText text={content} onPreview={onPreview} />
    </div>
  );
}
