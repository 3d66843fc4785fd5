/*
 * Invites people to a guild or channel, either by sending them a message or through a link to
 * copy. Both ways use one link object, which is replaced when the dialog opens, the target changes
 * or another expiry is chosen. Creation starts as soon as there is a link object; inviting and
 * copying then wait on `ensure`, so they share a request in progress and try again after a failed
 * one.
 */
import { useEffect, useMemo, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Chips } from '../../kit/controls/chips.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { Dialog } from '../../kit/layers/dialog.tsx';
import { positiveId } from '../../kit/positive-id.ts';
import { useStore } from '../../kit/store.ts';
import { answerOf, getErrorMessage } from '../../service/client.ts';
import {
  buildChannelTargetUrl,
  buildGuildInviteCreateBody,
  buildInviteMessageData,
  INVITE_EXPIRY_OPTIONS,
  type InviteContact,
  type InviteTarget,
  inviteTargetLabel,
  targetTypeOf,
} from '../../service/guild/guild-invite.ts';
import { postApiMessageSend } from '../../service/operations/message.ts';
import { settings } from '../../service/settings.ts';
import { copyText } from '../../service/window/copy-text.ts';
import { webBase } from '../../service/window/links.ts';
import { toast } from '../../service/window/toast-store.ts';
import { type ContactTab, type Invitations, InviteContacts } from './invite-contacts.tsx';
import { createInviteLink, type InviteLink } from './invite-link.ts';

export interface InviteShareModalProps extends InviteTarget {
  open: boolean;
  onClose: () => void;
}

/** Keeps its tab, search, expiry and invited users while mounted; the link is recreated at every opening. */
export function InviteShareModal({ open, onClose, ...target }: InviteShareModalProps) {
  const [tab, setTab] = useState<ContactTab>('dm');
  const [search, setSearch] = useState('');
  const [expiry, setExpiry] = useState('7d');
  // Kept here rather than in the contact list, so the marks don't depend on which tab or search
  // result is showing.
  const [invitations, setInvitations] = useState<Invitations>({});
  // `target` is a new object in every render. The memo below depends on these single values
  // instead, or each render would create another link.
  const { guildId, guildName, channelId, channelName } = target;
  const targetType = targetTypeOf(target);

  // While the dialog is closed there is no body, so `ensure` rejects without asking the service
  // for a link.
  const link = useMemo(
    () => createInviteLink(open ? buildGuildInviteCreateBody({ guildId, channelId, targetType }, expiry) : undefined),
    [open, guildId, channelId, targetType, expiry],
  );
  // A failure is shown in the link's field.
  useEffect(() => void link.ensure().catch(() => {}), [link]);

  const invite = async ({ id }: InviteContact) => {
    // Checked before anything is marked, so a contact whose id can't be used keeps its normal
    // button.
    const to_user_id = positiveId(id);
    if (!to_user_id) return toast('error', '邀请信息不完整');
    // Builds on the latest state, since several invitations can be under way at once. Using
    // `invitations` from the render would let one that finishes late wipe out the marks of others.
    const mark = (state: Invitations[string]) => setInvitations((all) => ({ ...all, [id]: state }));
    mark('sending');
    try {
      // Waits for the link if it is still being created. A failure to create it lands in the same
      // `catch` as a failed message.
      const data = buildInviteMessageData(target, await link.ensure());
      await answerOf(postApiMessageSend({ body: { to_user_id, msg_type: 'invite_link', data } }));
      // Marked only after the service has accepted the message.
      mark('invited');
      toast('success', '邀请已发送');
    } catch (error) {
      // Gives the button back its normal state, so the same contact can be invited again.
      mark(undefined);
      toast('error', getErrorMessage(error, '邀请发送失败'));
    }
  };

  return (
    <Dialog
      open={open}
      onClose={onClose}
      title="邀请用户进入"
      subtitle={`${guildName || '服务器'} · ${inviteTargetLabel(targetType, channelName)}`}
      width={520}
      height={600}
    >
      <div className="flex h-full flex-col">
        <InviteContacts
          tab={tab}
          onTabChange={setTab}
          search={search}
          onSearchChange={setSearch}
          invitations={invitations}
          onInvite={invite}
        />
        <div className="flex items-center justify-between gap-3 border-line border-t pt-4 pb-2.5">
          <p className="text-note text-muted">或者分享此链接，好友点击即可进入</p>
          <Chips label="有效期" chips={INVITE_EXPIRY_OPTIONS} value={expiry} onChange={setExpiry} className="gap-0.5" />
        </div>
        <LinkField source={link} targetUrl={buildChannelTargetUrl(settings.WEB_BASE_URL || webBase(), target)} />
      </div>
    </Dialog>
  );
}

/**
 * Follows whichever link object it is given, so a new expiry shows the new object's progress
 * instead of the old link.
 */
function LinkField({ source, targetUrl }: { source: InviteLink; targetUrl: string }) {
  const { link, error, creating } = useStore(source);
  // The failure handler is the second argument of `then`, so it covers creating the link but not
  // the copying, which has its own messages.
  const copy = () =>
    source.ensure().then(
      (made) => copyText(made, '邀请链接已复制', '复制失败'),
      (failure) => toast('error', getErrorMessage(failure, '复制失败')),
    );
  // A finished link takes precedence over an error, and an error over the progress text. The
  // button is disabled only during creation; after a failure, a click on it makes another attempt.
  return (
    <div className="flex gap-2.5">
      <Field
        aria-label="邀请链接"
        readOnly
        value={link || error || (creating ? '正在生成邀请链接' : targetUrl)}
        onChange={() => {}}
        className={`min-w-0 grow ${error ? 'text-danger-text' : link ? '' : 'text-faint'}`}
      />
      <Button look="primary" disabled={creating} onClick={copy} className="h-10">
        复制邀请
      </Button>
    </div>
  );
}
