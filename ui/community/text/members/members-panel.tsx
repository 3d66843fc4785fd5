/*
 * Shows the loaded members of a guild and, over them, at most one pop-up: a profile card or a
 * context menu. A click or right click stores the pop-up's kind, the member's id and a screen
 * position, then starts a friend check. Each render looks the member up again by that id, so the
 * pop-up follows refetched data and closes when the member is no longer in the list. Notes saved
 * through the person actions flow back into the list, and a change of channel clears the pop-up
 * and the companion modal.
 */
import { useQuery } from '@tanstack/react-query';
import { type MouseEvent, memo, useState } from 'react';
import { useStable } from '../../../kit/hooks/use-stable.ts';
import type { Anchor } from '../../../kit/layers/place.ts';
import { onDemand } from '../../../kit/on-demand.tsx';
import { recordsOf } from '../../../kit/record.ts';
import { createStore } from '../../../kit/store.ts';
import { usePersonActions } from '../../../messaging/people/use-person-actions.tsx';
import { resolveUserNote } from '../../../messaging/people/user-notes.ts';
import { guildRolesQuery } from '../../../service/guild/guild-queries.ts';
import { useChangingMembers } from '../../../service/guild/member-changes.ts';
import type { ChannelPlace } from '../side-panel.tsx';
import { assignRole } from './assign-role.ts';
import { MemberList } from './member-list.tsx';
import { MemberMenu } from './member-menu.tsx';
import { MemberProfileCard } from './member-profile-card.tsx';
import { toPanelMember } from './panel-member.ts';
import { usePanelMembers } from './use-panel-members.ts';

/**
 * The import runs inside the callback, so loading the panel doesn't load the modal's module with
 * it.
 */
const CompanionDetailModal = onDemand(async () => (await import('./companion-detail-modal.tsx')).CompanionDetailModal);

interface MembersPanelProps {
  place: ChannelPlace;
  ownerId: string;
  canManageRoles: boolean;
  currentUserId: string;
}

/** The guild's members beside a text channel: a click opens a member's card, a right click the menu. */
export const MembersPanel = memo(function MembersPanel(panel: MembersPanelProps) {
  const { place, ownerId, canManageRoles, currentUserId } = panel;
  const { guildId } = place;
  const people = usePersonActions({
    checkFailed: '[MembersPanel] checkFriend 失败:',
    noteFailed: '[MembersPanel] 更新备注失败:',
    requestFailed: '发送好友申请失败',
  });
  const { pages, members, notes } = usePanelMembers(guildId, currentUserId, people.notes);
  // Disabling the query stops the fetch but can still return cached roles, so `popUp` checks
  // `canManageRoles` again before it offers any.
  const { data: roles } = useQuery({
    ...guildRolesQuery(guildId),
    enabled: guildId !== '' && canManageRoles,
    meta: { silent: true },
  });
  // The initializer runs once per mount, so the menu gets the same store each time it opens.
  const [volumes] = useState(() => createStore<Record<string, number>>({}));
  const [opened, setOpened] = useState<{ kind: 'card' | 'menu'; id: string; anchor: Anchor }>();
  // Kept apart from `opened`, so the companion modal stays when the card that opened it closes.
  const [coachId, setCoachId] = useState<number>();
  // Holds the channel of the last render. Setting state during render makes React start over
  // before it shows the old pop-up in the new channel, which an effect would allow for a moment.
  const [channelId, setChannelId] = useState(place.channelId);
  if (channelId !== place.channelId) {
    setChannelId(place.channelId);
    setOpened(undefined);
    setCoachId(undefined);
  }
  const isChanging = useChangingMembers(guildId);

  const open = (next: NonNullable<typeof opened>) => {
    setOpened(next);
    void people.checkFriend(next.id);
  };
  const close = () => setOpened(undefined);
  // The card is anchored to the top left corner of the clicked element, wherever the pointer was
  // in it.
  const openCard = useStable((id: string, { currentTarget }: MouseEvent) => {
    const { x, y } = currentTarget.getBoundingClientRect();
    open({ kind: 'card', id, anchor: { x, y } });
  });
  // Without `preventDefault` the browser's own context menu would open as well. The anchor here is
  // the pointer.
  const openMenu = useStable((id: string, event: MouseEvent) => {
    event.preventDefault();
    open({ kind: 'menu', id, anchor: { x: event.clientX, y: event.clientY } });
  });

  const chosen = opened && members.find(({ user_id }) => String(user_id) === opened.id);
  // Closing during render can't loop: the next pass has no `opened`, so the condition is false.
  if (opened && !chosen) close();

  function popUp() {
    if (!opened || !chosen) return null;
    const member = toPanelMember(chosen, resolveUserNote(notes, opened.id));
    const about = people.about(member, place);
    if (opened.kind === 'menu') {
      return (
        <MemberMenu
          {...about}
          memberId={member.id}
          volumes={volumes}
          anchorRect={opened.anchor}
          onClose={close}
          onReport={() => people.report(member, { source: 'members_panel', guild_id: guildId })}
        />
      );
    }
    return (
      <MemberProfileCard
        member={member}
        isSelf={about.isSelf}
        anchor={opened.anchor}
        assignableRoles={canManageRoles ? recordsOf(roles).filter((role) => !role.is_default) : undefined}
        assigning={isChanging(chosen.user_id)}
        onClose={close}
        onProfile={about.onProfile}
        onAssignRole={(roleId) => void assignRole(guildId, chosen, roleId)}
        onViewCompanion={setCoachId}
      />
    );
  }

  return (
    <aside aria-label="成员列表" className="w-55 shrink-0 bg-panel">
      <MemberList
        pages={pages}
        members={members}
        notes={notes}
        ownerId={ownerId}
        onOpenCard={openCard}
        onOpenMenu={openMenu}
      />
      {popUp()}
      {people.dialogs}
      {coachId !== undefined && <CompanionDetailModal coachId={coachId} onClose={() => setCoachId(undefined)} />}
    </aside>
  );
});
