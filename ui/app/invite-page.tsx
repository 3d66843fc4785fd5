/*
 * Takes the code from the route, builds an invite link from it and shows either the card for
 * joining or the expired card.
 */
import { Wordmark } from '../kit/display/wordmark.tsx';
import { useRoute } from '../kit/router.ts';
import { ExpiredInviteCard } from '../messaging/messages/cards/expired-invite-card.tsx';
import { INVITE_GONE, InviteLinkCard } from '../messaging/messages/cards/invite-link-card.tsx';
import { getErrorMessage } from '../service/client.ts';
import { buildInviteLink, extractGuildInviteCode } from '../service/guild/guild-invite.ts';
import { toast } from '../service/window/toast-store.ts';

/** The landing page of an invite link. */
export default function InvitePage() {
  const { code = '' } = useRoute().values;
  // The code is judged by reading it back out of the finished link, so the extractor alone decides
  // what counts as valid, also for a route without a code.
  const inviteLink = buildInviteLink(code);
  // The key remounts the card when the code changes, so nothing from the previous invite stays
  // behind.
  return (
    <main className="flex h-full flex-col items-center justify-center gap-6 bg-radial from-accent-soft to-window to-70% pb-12">
      <Wordmark />
      {extractGuildInviteCode(inviteLink) ? (
        <InviteLinkCard
          key={code}
          message={{ id: code, type: 'invite_link', avatar: '', inviteLink }}
          onFailed={(error) => toast('error', getErrorMessage(error, '加入服务器失败'))}
        />
      ) : (
        <ExpiredInviteCard message={{ ...INVITE_GONE, content: '服务器邀请' }} />
      )}
    </main>
  );
}
