import { useState } from 'react';
import { onDemand } from '../../kit/on-demand.tsx';
import type { UserCardProfile } from '../../service/people/friend.ts';
import type { FriendProfileModalProps } from '../people/friend-profile-modal.tsx';
import type { UserPopupCardProps } from '../people/user-popup-card.tsx';

const UserPopupCard = onDemand(async () => (await import('../people/user-popup-card.tsx')).UserPopupCard);
const FriendProfileModal = onDemand(
  async () => (await import('../people/friend-profile-modal.tsx')).FriendProfileModal,
);

export interface ShownPerson {
  profile: UserCardProfile;
  /** The clicked avatar's rectangle. */
  anchorRect: NonNullable<UserPopupCardProps['anchorRect']>;
}

interface PersonCardsProps extends Omit<FriendProfileModalProps, 'open' | 'friend'> {
  person: ShownPerson | undefined;
  placement?: UserPopupCardProps['placement'];
}

/** The pop-up card beside a user's avatar, and the full profile that it opens. */
export function PersonCards({ person, placement, onClose, ...profile }: PersonCardsProps) {
  const [whole, setWhole] = useState<UserCardProfile>();
  return (
    <>
      <UserPopupCard
        open={person !== undefined}
        onClose={onClose}
        friend={person?.profile}
        anchorRect={person?.anchorRect}
        placement={placement}
        onAvatarClick={() => setWhole(person?.profile)}
      />
      <FriendProfileModal {...profile} open={whole !== undefined} onClose={() => setWhole(undefined)} friend={whole} />
    </>
  );
}
