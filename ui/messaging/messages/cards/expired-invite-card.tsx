/*
 * Draws the card of an invite that can no longer be used. It keeps no state, fetches nothing and
 * offers no action: the caller decides that the invite is over and supplies all the texts, as
 * InviteLinkCard does with INVITE_GONE.
 */
import { Picture } from '../../../kit/display/picture.tsx';
import type { ChatMessage } from '../../formats/chat-message.ts';

interface ExpiredInviteCardProps {
  message: Pick<ChatMessage, 'content' | 'inviteStatus' | 'inviteSubtext'>;
  compact?: boolean;
}

export function ExpiredInviteCard({ message, compact = false }: ExpiredInviteCardProps) {
  return (
    <div className={`my-1 max-w-full rounded-m bg-raised p-3 text-left ${compact ? 'w-70' : 'w-105'}`}>
      <p className="truncate text-hint text-faint">{message.content}</p>
      <div className="mt-2 flex items-center gap-3">
        <Picture src="/images/chat/icons/icon-invite-expired.svg" className="size-10 rounded-s bg-hover p-2" />
        <div className="min-w-0">
          <b className="block truncate font-semibold">{message.inviteStatus}</b>
          <span className="block truncate text-hint text-muted">{message.inviteSubtext}</span>
        </div>
      </div>
    </div>
  );
}
