/*
 * Renders a user's profile card next to the element that opened it. The outer component decides
 * whether there is anything to show and gives the anchor, placement and height to `PersonCard`;
 * the inner one fills that frame with the profile. Neither holds state: the close button and the
 * avatar only call back, so the card stays on screen until the parent changes `open`.
 */
import { Button } from '../../kit/controls/button.tsx';
import { ChatIcon, CloseIcon } from '../../kit/display/icons.ts';
import type { UserCardProfile } from '../../service/people/friend.ts';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { type AnchorRect, PersonCard } from './person-card.tsx';
import { Activity, Bio, Cover, CoverButton, Identity } from './profile.tsx';

export interface UserPopupCardProps {
  open: boolean;
  onClose: () => void;
  friend: UserCardProfile | null | undefined;
  /** `event.currentTarget.getBoundingClientRect()` */
  anchorRect: AnchorRect | null | undefined;
  placement?: 'left' | 'right';
  /** Called after the card has closed, to open the full profile. */
  onAvatarClick?: () => void;
  /** Omit to hide the message button. */
  onMessage?: () => void;
}

/** `<UserPopupCard open={open} onClose={close} friend={friendCard(friend)} anchorRect={rect} placement="right" />` */
export function UserPopupCard({ open, friend, anchorRect, placement, ...face }: UserPopupCardProps) {
  // A parent may set `open` before it has the friend or the rectangle; nothing is drawn until all
  // three are there.
  if (!open || !friend || !anchorRect) return null;
  // The card is 500 high for a friend with `playing` set and 380 otherwise.
  return (
    <PersonCard
      label={friend.name}
      onClose={face.onClose}
      anchorRect={anchorRect}
      placement={placement}
      height={friend.playing ? 500 : 380}
    >
      <UserCard friend={friend} {...face} />
    </PersonCard>
  );
}

type UserCardProps = Pick<UserPopupCardProps, 'onClose' | 'onAvatarClick' | 'onMessage'> & { friend: UserCardProfile };

/** The card's content; fills its container. */
export function UserCard({ friend, onClose, onAvatarClick, onMessage }: UserCardProps) {
  return (
    <>
      <Cover cover={friend.cover} className="h-28">
        <CoverButton label="关闭" onClick={onClose}>
          <CloseIcon />
        </CoverButton>
      </Cover>
      <div className="relative -mt-9 px-6">
        <button
          type="button"
          onClick={() => {
            // The parent is told to close first, so the full profile doesn't open beneath a card
            // that is still wanted. Without `onAvatarClick`, the click just closes the card.
            onClose();
            onAvatarClick?.();
          }}
          className="block rounded-full ring-4 ring-raised"
        >
          <UserAvatar userId={friend.id} avatar={friend.avatar} alt={friend.name} className="size-18" />
        </button>
        <Identity friend={friend} uid={friend.uid || friend.id} />
      </div>
      <div className="grid min-h-0 grow grid-cols-1 content-start gap-4 overflow-y-auto px-6 pt-4 pb-6 fade-ends [--fade-top:16px]">
        <Activity friend={friend} />
        <Bio text={friend.bio} />
      </div>
      {onMessage && (
        <footer className="px-6 pb-6">
          <Button look="primary" onClick={onMessage} className="w-full">
            <ChatIcon />
            私信
          </Button>
        </footer>
      )}
    </>
  );
}
