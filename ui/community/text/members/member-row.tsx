/*
 * Draws one member in the list: avatar, colored name, badges and current activity. Clicks and
 * context menus anywhere on the row bubble to its outer element, which reports them with the
 * member's id, while the inner button makes the row reachable by keyboard.
 */
import { type MouseEvent, memo } from 'react';
import type { GuildMember } from '../../../service/guild/guild.ts';
import { AvatarRow } from '../../../service/people/avatar-row.tsx';
import { friendName } from '../../../service/people/friend.ts';
import { activityVerb, isPresenceAway, parseMemberActivity } from '../../../service/people/presence.ts';
import { PresenceStatusBadge } from '../../../service/people/presence-status.tsx';
import { UserAvatar } from '../../../service/people/user-avatar.tsx';
import { OwnerCrownBadge, UniversityRelationBadge } from './member-badges.tsx';
import { shownRoles } from './panel-member.ts';

/**
 * The virtual list reserves this height for each member. MemberRow doesn't apply it itself, so a
 * change to the row's layout must be matched here.
 */
export const MEMBER_ROW_HEIGHT = 52;

/**
 * The handlers receive the id, so one pair can serve all rows instead of a new closure for each.
 */
export interface MemberRowActions {
  onOpenCard: (id: string, event: MouseEvent) => void;
  onOpenMenu: (id: string, event: MouseEvent) => void;
}

interface MemberRowProps extends MemberRowActions {
  member: GuildMember;
  /**
   * Already resolved for this member, so a change to someone else's note leaves this row's props
   * equal.
   */
  note: string;
  isOwner: boolean;
  dimmed: boolean;
}

/**
 * The memo compares props shallowly: a row is skipped only if the member object and both handlers
 * keep their identity between renders.
 */
export const MemberRow = memo(function MemberRow({ member, note, isOwner, dimmed, ...on }: MemberRowProps) {
  const id = String(member.user_id);
  const activity = parseMemberActivity(member.activity);
  // The first shown role that has a color decides: with colors '' and '#ff0000' the name turns
  // red. If none has one, the name keeps the inherited color.
  const color = shownRoles(member).find((role) => role.color)?.color;
  // The badge marks only members who are away; other states add nothing to the avatar.
  const avatar = (
    <>
      <UserAvatar userId={id} avatar={member.avatar} className="size-full" />
      {isPresenceAway(member.presence_status) && <PresenceStatusBadge status="away" compact />}
    </>
  );
  // The crown is focusable, so it can't be inside the button; the row handles the clicks on both.
  return (
    <div
      role="none"
      onClick={(event) => on.onOpenCard(id, event)}
      onContextMenu={(event) => on.onOpenMenu(id, event)}
      className={`group relative px-1.5 ${dimmed ? 'opacity-46' : ''}`}
    >
      <button
        type="button"
        aria-haspopup="dialog"
        className="block w-full rounded-s pr-2 text-left transition-colors -outline-offset-2 group-hover:bg-hover/60"
      >
        <AvatarRow size={32} avatar={avatar}>
          <span className="min-w-0 grow">
            <span className={`flex items-center gap-1 ${isOwner ? 'pr-5' : ''}`}>
              <span style={{ color }} className="truncate">
                {friendName(member, note)}
              </span>
              <UniversityRelationBadge relation={member.university_relation} />
            </span>
            {activity && (
              <span className="block truncate text-hint text-faint">
                {activityVerb(activity)} {activity.name}
              </span>
            )}
          </span>
        </AvatarRow>
      </button>
      {isOwner && <OwnerCrownBadge className={`absolute right-3.5 ${activity ? 'top-2.25' : 'top-4.5'}`} />}
    </div>
  );
});
