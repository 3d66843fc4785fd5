import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { recordsOf } from '../../kit/record.ts';
import { useStore } from '../../kit/store.ts';
import { FriendProfileModal, ReportReasonModal } from '../../screens.ts';
import type { UserCardProfile } from '../../service/people/friend.ts';
import { friendsQuery } from '../../service/people/friend-queries.ts';
import { useUser } from '../../service/session/current-user.ts';
import { type DirectMessageOrigin, openDirectChat } from '../direct-message-origin-store.ts';
import { createPersonMemory, type PersonMemory, type PersonMemoryOptions } from './person-memory.ts';
import type { ReportReasonModalProps } from './report-reason-modal.tsx';
import { resolveUserNote } from './user-notes.ts';

/** The guild and channel where the person is shown: a direct chat's origin. In a guild, any member can get a note. */
export type MeetingPlace = Partial<Omit<DirectMessageOrigin, 'updatedAt'>>;

/** With a `nickname`, the profile dialog shows the note instead of the name, including a note just saved there. */
type Person = UserCardProfile & { nickname?: string };

type ReportContext = ReportReasonModalProps['context'];

interface PersonActionsOptions extends PersonMemoryOptions {
  /** External state that outlives the screen; by default the hook has its own. */
  memory?: PersonMemory;
}

const withNote = (person: Person, note?: string): UserCardProfile => ({
  ...person,
  note,
  name: person.nickname ? note || person.nickname : person.name,
});

/**
 * The actions on a user for a menu, a tile or a card. `const people = usePersonActions();` `<MemberContextMenu
 * {...people.about(person, place)} … />` `{people.dialogs}`
 */
export function usePersonActions({ memory: given, ...texts }: PersonActionsOptions = {}) {
  const [memory] = useState(() => given ?? createPersonMemory(texts));
  const known = useStore(memory);
  const currentUserId = String(useUser().data?.id ?? '');
  // The friend list is used until the friend check responds, so that no menu offers to add an existing friend.
  const { data: friendList } = useQuery({ ...friendsQuery, staleTime: Number.POSITIVE_INFINITY });
  const [profile, setProfile] = useState<{ person: Person; place: MeetingPlace }>();
  const [reported, setReported] = useState<{ id: string; context: ReportContext }>();

  /** The result's fields match the props of `MemberContextMenu`. */
  const about = (person: Person, place: MeetingPlace) => {
    const { id } = person;
    const isSelf = id === currentUserId;
    const isFriend = known.friends[id] ?? recordsOf(friendList?.data).some((friend) => String(friend.user_id) === id);
    const friendRequestSent = known.requested.has(id);
    return {
      isSelf,
      isFriend,
      friendRequestSent,
      note: resolveUserNote(known.notes, id, person.note),
      showMessage: !isSelf,
      addFriendLabel: friendRequestSent ? '已发送' : '添加好友',
      addFriendDisabled: friendRequestSent || known.requesting,
      onAddFriend: isSelf || isFriend ? undefined : () => void memory.addFriend(id),
      onMessage: () => openDirectChat(id, currentUserId, place),
      onUpdateNote: (note: string) => memory.saveNote(id, note),
      onProfile() {
        setProfile({ person, place });
        void memory.checkFriend(id);
      },
    };
  };

  const shown = profile && about(profile.person, profile.place);
  const dialogs = (
    <>
      <FriendProfileModal
        open={profile !== undefined}
        onClose={() => setProfile(undefined)}
        friend={profile && withNote(profile.person, shown?.note)}
        currentUserId={currentUserId}
        isFriend={shown?.isFriend}
        canEditNote={Boolean(profile?.place.guildId)}
        onUpdateNote={shown?.onUpdateNote}
        onMessage={() => {
          setProfile(undefined);
          shown?.onMessage();
        }}
        onAddFriend={shown?.onAddFriend}
        friendRequestSent={shown?.friendRequestSent}
        addFriendPending={known.requesting}
      />
      <ReportReasonModal
        open={reported !== undefined}
        onClose={() => setReported(undefined)}
        target={reported && { type: 'user', id: reported.id }}
        context={reported?.context ?? { source: '' }}
      />
    </>
  );

  return {
    about,
    checkFriend: memory.checkFriend,
    /** The notes saved here, by user id. */
    notes: known.notes,
    report: ({ id, name }: Pick<UserCardProfile, 'id' | 'name'>, context: ReportContext) =>
      setReported({ id, context: { ...context, target_name: name } }),
    /** The profile and report dialogs: render them once, outside the menu. */
    dialogs,
  };
}
