/*
 * Shows a member's card in a floating dialog beside the clicked row. The member's data arrives
 * ready through the props, while two queries add what it lacks: whether the member is a companion,
 * and the viewer's own level. Either may be pending or fail without holding up the card; its part
 * is simply left out. Buttons that lead elsewhere close the card first and then call back, and the
 * role props pass through to MemberRoles.
 */
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { ChevronRightIcon, UserIcon } from '../../../kit/display/icons.ts';
import { Picture } from '../../../kit/display/picture.tsx';
import { Floating } from '../../../kit/layers/floating.tsx';
import type { Anchor } from '../../../kit/layers/place.ts';
import { Activity, Bio, Cover, CoverButton, Identity, ProfileSection } from '../../../messaging/people/profile.tsx';
import { MeritLevelBadge } from '../../../service/guild/levels/merit-level-badge.tsx';
import { GenderSign } from '../../../service/people/gender-sign.tsx';
import { UserAvatar } from '../../../service/people/user-avatar.tsx';
import { getEnergyBattleProgress } from '../../../service/points/battle-progress.ts';
import { energyAccountQuery } from '../../../service/points/energy.ts';
import { findCompanionByUserId } from './companion-lookup.ts';
import { UniversityRelationBadge } from './member-badges.tsx';
import { CARD_WIDTH, companionGames, memberCardPosition } from './member-card.ts';
import { MemberRoles, type RoleAssignment } from './member-roles.tsx';
import type { PanelMember } from './panel-member.ts';

interface MemberProfileCardProps extends RoleAssignment {
  member: PanelMember;
  isSelf: boolean;
  /** The top left corner of the clicked row. */
  anchor: Anchor;
  onClose: () => void;
  /** Both callbacks run after the card has closed. */
  onProfile: () => void;
  /**
   * Receives the id of the companion profile, not the member's user id.
   */
  onViewCompanion: (coachId: number) => void;
}

/** A member's profile card within this guild. */
export function MemberProfileCard(card: MemberProfileCardProps) {
  const { member, isSelf, anchor, onClose, onProfile, onViewCompanion, ...assignment } = card;
  // With a window 900 high, a row at x 1000 and y 700 lies below the lowest allowed top of 332, so
  // the card goes to x 700 and y 196. Window height is read only when the anchor changes, so
  // resizing alone doesn't move the card.
  const corner = useMemo(() => memberCardPosition(anchor, window.innerHeight), [anchor]);
  const { data: companion } = useQuery({
    queryKey: ['member-companion', member.id],
    // A query function must not resolve to undefined, so "not a companion" becomes null, which is
    // cached like any other answer.
    queryFn: async () => (await findCompanionByUserId(member.id)) ?? null,
    staleTime: 60_000,
    meta: { silent: true },
  });
  // Called for every member, since hooks can't be conditional; the flag keeps it idle for others.
  const ownLevel = useBattleLevel(isSelf);
  // The level that comes with the member wins. The viewer's own level steps in only when that is
  // null or undefined, not when it is an empty string.
  const merit = member.meritLevelName ?? ownLevel;
  // Builds a click handler that closes the card before moving on, so the card is told to close
  // before the next view is asked for.
  const leadTo = (next: () => void) => () => {
    onClose();
    next();
  };

  return (
    <Floating
      modal
      role="dialog"
      aria-label={`${member.name}的用户名片`}
      anchor={corner}
      slide={0}
      onClose={onClose}
      style={{ width: CARD_WIDTH }}
      className="overflow-x-hidden rounded-l"
    >
      <Cover cover={member.cover} className={member.cover?.trim() ? 'h-46' : 'h-34.5'}>
        <CoverButton round label="查看用户资料" tip="bottom" onClick={leadTo(onProfile)}>
          <UserIcon />
        </CoverButton>
      </Cover>
      <div className="relative -mt-9.5 px-5">
        <button type="button" onClick={leadTo(onProfile)} className="block rounded-full ring-4 ring-raised">
          <UserAvatar userId={member.id} avatar={member.avatar} alt={member.name} className="size-19" />
        </button>
        <Identity friend={member} uid={member.uid || member.id}>
          <GenderSign gender={member.gender} />
          <UniversityRelationBadge relation={member.universityRelation} />
          {merit && <MeritLevelBadge levelName={merit} />}
        </Identity>
      </div>
      <div className="grid grid-cols-1 gap-4 px-5 pt-4 pb-5">
        {companion && (
          <ProfileSection title="TA的陪玩服务">
            <button
              type="button"
              aria-label="查看资料 · 预约下单"
              onClick={leadTo(() => onViewCompanion(companion.id))}
              className="flex h-13 w-full items-center gap-2 rounded-m bg-page px-2.5 text-muted transition-colors hover:bg-hover"
            >
              {companionGames(companion.game).map(({ id, name, icon }) => (
                <Picture key={id} src={icon} title={name} className="size-8 rounded-s object-cover" />
              ))}
              <ChevronRightIcon className="ml-auto size-4" />
            </button>
          </ProfileSection>
        )}
        <Activity friend={member} withoutDetail="活动进行中" />
        <Bio text={member.bio} />
        {member.roles.length > 0 && <MemberRoles roles={member.roles} {...assignment} />}
      </div>
    </Floating>
  );
}

/** The viewer's own level by earned energy, once it is known. */
function useBattleLevel(isSelf: boolean): string | undefined {
  const { data } = useQuery({ ...energyAccountQuery, enabled: isSelf, staleTime: 30_000 });
  // A disabled query still returns data that is already cached. Without this second check, another
  // member's card could show the viewer's level.
  const balance = isSelf ? data?.data?.balance : undefined;
  // Undefined until the balance has loaded, which leaves the badge out.
  return balance && getEnergyBattleProgress(balance.total_earned, balance.battle_levels).levelName;
}
