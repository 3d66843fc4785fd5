import { UserAvatar } from './user-avatar.tsx';

interface AvatarStackProps {
  /** With a `userId`, the avatar shows that user's frame. */
  people: readonly { avatar?: string; userId?: number }[];
  size?: number;
  overlap?: number;
  /** Leaves out the last avatars where there is no room for all; by default the stack never shrinks. */
  dropsLast?: boolean;
}

/** Overlapping avatars, the first one on top. */
export function AvatarStack({ people, size = 24, overlap = 7, dropsLast }: AvatarStackProps) {
  if (people.length === 0) return null;
  return (
    <span
      style={{ height: size }}
      // Avatars without room wrap onto a line that is clipped away, below the frames of the first line.
      className={`isolate flex ${dropsLast ? 'flex-wrap gap-y-5 overflow-clip [overflow-clip-margin:10px]' : 'shrink-0'}`}
    >
      {people.map(({ avatar, userId }, place) => (
        <UserAvatar
          // biome-ignore lint/suspicious/noArrayIndexKey: several people may have the same picture and no id.
          key={place}
          userId={userId}
          avatar={avatar}
          style={{ width: size, height: size, marginLeft: place && -overlap, zIndex: people.length - place }}
          imageClassName="bg-hover ring-[1.5px] ring-raised"
        />
      ))}
    </span>
  );
}
