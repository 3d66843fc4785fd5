/*
 * Shows an invite link in a chat message together with what the service currently says about it.
 * The code is taken from the link and looked up; the answer supplies the inviter, guild and
 * target, with the message's own texts as substitutes. When the lookup fails, the invite has
 * expired or its target is missing, the expired card takes over. Otherwise the button accepts the
 * invite by its code.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { ChevronRightIcon, SpeakerIcon } from '../../../kit/display/icons.ts';
import { Tag } from '../../../kit/display/tag.tsx';
import { systemClock } from '../../../kit/flow.ts';
import { GuildIcon } from '../../../service/guild/guild-icon.tsx';
import {
  extractGuildInviteCode,
  inviteTargetLabel,
  isGuildInviteExpired,
} from '../../../service/guild/guild-invite.ts';
import { useAcceptInvite } from '../../../service/guild/join-guild.ts';
import { getApiGuildInviteLinksByCodeOptions } from '../../../service/operations/guild-invite-links.ts';
import type { ChatMessage } from '../../formats/chat-message.ts';
import { ExpiredInviteCard } from './expired-invite-card.tsx';

interface InviteLinkCardProps {
  message: ChatMessage;
  /** For narrow panels. */
  compact?: boolean;
  /** Called when accepting the invite fails, so that the caller can show the error. */
  onFailed?: (error: unknown) => void;
}

/**
 * Only the status lines; the caller adds the content to get a complete message for
 * ExpiredInviteCard.
 */
export const INVITE_GONE = { inviteStatus: '邀请链接已失效', inviteSubtext: '请联系邀请人重新发送链接' };

/**
 * Browser timers hold their delay as a signed 32-bit number of milliseconds, about 24.8 days. A
 * longer delay would overflow and fire at once.
 */
const LONGEST_TIMER = 2 ** 31 - 1;

/** Re-renders at the moment the invite expires. */
function useExpired(expiresAt: string | null | undefined): boolean {
  // The value is never read. Each new object differs from the last, which is enough to make React
  // render again and recompute the expiry.
  const [, redraw] = useState({});
  const expired = isGuildInviteExpired(expiresAt);
  useEffect(() => {
    if (!expiresAt || expired) return;
    // An unreadable date already counts as expired and has returned above, so the parse gives a
    // real time here. The returned value serves as the effect's cleanup when the expiry changes or
    // the card goes away.
    return systemClock.after(Math.min(Date.parse(expiresAt) - Date.now(), LONGEST_TIMER), () => redraw({}));
  }, [expiresAt, expired]);
  return expired;
}

/** A guild invite card with the invite's current state. */
export function InviteLinkCard({ message, compact = false, onFailed }: InviteLinkCardProps) {
  const { serverName, serverType } = message;
  const inviteTitle = message.inviteTitle || '服务器邀请';
  // Without a valid code the lookup stays off, and the card is drawn from the message's own texts.
  const code = extractGuildInviteCode(message.inviteLink ?? '');
  const lookup = useQuery({
    ...getApiGuildInviteLinksByCodeOptions({ path: { code: code ?? '' } }),
    enabled: code !== undefined,
    staleTime: 60_000,
    retry: false,
    meta: { silent: true },
  });
  const accept = useAcceptInvite();
  // The cache keeps the last successful response when a refetch fails.
  const invite = lookup.isError ? undefined : lookup.data?.data;
  // Called before the early return below, since hooks must run on every render. Until the lookup
  // answers, the expiry is undefined, which counts as not expired.
  const expired = useExpired(invite?.expires_at);
  // Don't show the loading state when a failed lookup is refetched, or the card would flicker.
  const loading = lookup.isLoading && lookup.errorUpdateCount === 0;

  // A failed lookup leaves the invite undefined and so ends here too. The loading check keeps the
  // expired card from flashing up before the first answer.
  if (code && !loading && (expired || !invite?.server || !invite.target_url)) {
    return <ExpiredInviteCard message={{ ...INVITE_GONE, content: inviteTitle }} compact={compact} />;
  }

  const join = async () => {
    // The button can be clicked without a code, and then nothing happens. The check also narrows
    // the code to a string for the call below.
    if (!code || !invite?.target_url) return;
    try {
      await accept(code);
    } catch (error) {
      console.warn('[MessageBubble] 接受服务器邀请失败:', error);
      // The error isn't thrown again, so a caller that passes no handler gets nothing but the
      // console warning.
      onFailed?.(error);
    }
  };

  return (
    <div className={`my-1 max-w-full rounded-m bg-raised text-left ${compact ? 'w-70 p-3' : 'w-90 p-4'}`}>
      <div className="flex items-center gap-2">
        <Tag>频道邀请</Tag>
        <span className="grow truncate text-right text-hint text-muted">
          {invite?.inviter?.nickname ? `${invite.inviter.nickname} 邀请你进入` : inviteTitle}
        </span>
      </div>
      <div className={`flex items-center gap-3 ${compact ? 'my-2.5' : 'my-3.5'}`}>
        <GuildIcon
          icon={invite?.server?.avatar}
          fallback="/images/chat/icons/icon-server.svg"
          className={`rounded-m ${compact ? 'size-10' : 'size-12'}`}
        />
        <div className="min-w-0">
          <b className={`block truncate font-semibold ${compact ? '' : 'text-lead'}`}>
            {invite?.server?.name || serverName || (loading ? '正在加载邀请...' : 'ZOVO 服务器')}
          </b>
          <span className="flex items-center gap-1 text-hint text-muted">
            <SpeakerIcon className="size-3.5" />
            <span className="truncate">
              {invite?.target_type
                ? inviteTargetLabel(invite.target_type, invite.target?.name)
                : serverType || '频道邀请'}
            </span>
          </span>
        </div>
      </div>
      <Button look="primary" size={compact ? 's' : 'm'} disabled={loading} onClick={join} className="w-full">
        前往频道
        <ChevronRightIcon />
      </Button>
    </div>
  );
}
