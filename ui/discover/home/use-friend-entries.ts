/*
 * Joins friends, their notes and the conversations into the entries of the friend panel. The
 * friend list comes first, since its ids decide which notes are requested, and entries are rebuilt
 * when one of the three sources changes. Until notes arrive, entries are built without them.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { listOf } from '../../kit/record.ts';
import { useStore } from '../../kit/store.ts';
import { conversationItems, conversationList } from '../../messaging/conversations/conversation-list.ts';
import { getUserNotes, MOST_NOTES, type UserNotes, updateFriendNote } from '../../messaging/people/user-notes.ts';
import { imSession } from '../../messaging/session/im.ts';
import { refreshFriends, useFriends } from '../../service/people/friend-queries.ts';
import { queryClient } from '../../service/query-client.ts';
import { friendEntries } from './friend-entries.ts';

/** A single request asks about `MOST_NOTES` friends only. */
async function getNotesOnAll(ids: readonly number[]): Promise<UserNotes> {
  const notes = {};
  // Batches run one after another, and one that fails rejects the whole result. No ids means no
  // request and an empty result.
  for (let from = 0; from < ids.length; from += MOST_NOTES) {
    Object.assign(notes, await getUserNotes(ids.slice(from, from + MOST_NOTES)));
  }
  return notes;
}

/** The friend panel's entries, and a function that changes a friend's note. */
export function useFriendEntries() {
  const friends = listOf(useFriends().data);
  const ids = friends.map(({ user_id }) => user_id);
  // The ids are part of the key, so each set of friends has its own cache entry.
  const notesKey = ['user-notes', ids.join(',')];
  const { data: notes } = useQuery({
    queryKey: notesKey,
    queryFn: () => getNotesOnAll(ids),
    enabled: ids.length > 0,
    staleTime: 30_000,
    // A new friend changes the query key; keep the other friends' notes while it loads.
    placeholderData: keepPreviousData,
    meta: { silent: true },
  });
  const conversations = useStore(conversationList, (list) => list.conversations);
  // The value that `onIMEvent` returns serves as the effect's cleanup.
  useEffect(() => imSession.onIMEvent('PROFILE_UPDATED', refreshFriends), []);

  const entries = useMemo(
    () => friendEntries(friends, notes ?? {}, conversationItems(listOf(conversations), [])),
    [friends, notes, conversations],
  );
  const saveNote = async (id: string, note: string) => {
    // The cache is touched only after the service accepts the note; a failure rejects `saveNote`
    // and leaves the old note in place.
    await updateFriendNote(id, note);
    queryClient.setQueryData<UserNotes>(notesKey, (known) => ({ ...known, [id]: note }));
    // The shorter key matches the notes of every id list, not only the current one.
    void queryClient.invalidateQueries({ queryKey: ['user-notes'] });
  };
  return { entries, saveNote };
}
