/*
 * Shows a small card for the person that the parent passes in, and a full profile on top of that.
 * The parent controls the card, while the profile is opened by a click on the card's avatar and
 * kept in local state. It therefore stays open when the parent clears `person`.
 */
import { useState } from 'react';
import { FriendProfileModal, UserPopupCard } from '../../screens.ts';
import type { UserCardProfile } from '../../service/people/friend.ts';
import type { FriendProfileModalProps } from '../people/friend-profile-modal.tsx';
import type { UserPopupCardProps } from '../people/user-popup-card.tsx';

export interface ShownPerson {
  profile: UserCardProfile;
  /** The clicked avatar's rectangle. */
  anchorRect: NonNullable<UserPopupCardProps['anchorRect']>;
}

/**
 * `open` and `friend` are omitted because they come from local state; `onClose` closes only the
 * card.
 */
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
