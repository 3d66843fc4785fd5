import { useState } from 'react';
import { FriendProfileModal, UserPopupCard } from '../../screens.ts';
import type { UserCardProfile } from '../../service/people/friend.ts';
import type { FriendProfileModalProps } from '../people/friend-profile-modal.tsx';
import type { UserPopupCardProps } from '../people/user-popup-card.tsx';

export interface ShownPerson {
  profile: UserCardProfile;
  /** Of the clicked avatar. */
  anchorRect: NonNullable<UserPopupCardProps['anchorRect']>;
}

interface PersonCardsProps extends Omit<FriendProfileModalProps, 'open' | 'friend'> {
  person: ShownPerson | undefined;
  placement?: UserPopupCardProps['placement'];
}

/** The small card beside somebody's avatar, and the whole profile to which it leads. */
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
