// The private notes that the signed-in user keeps on others.

import { positiveId } from '../../kit/positive-id.ts';
import { recordsOf } from '../../kit/record.ts';
import { answerOf } from '../../service/client.ts';
import { getApiUserNotes, putApiUserNotesByUserId } from '../../service/operations/user.ts';
import type { UserNote } from '../../service/people/friend.ts';

/** Notes by user id. An empty note counts too: it hides the remark. */
export type UserNotes = Readonly<Record<string, string>>;

type UserId = string | number;

export const MOST_NOTES = 100;

/** Fetches notes for the first 100 users only. */
export async function getUserNotes(userIds: readonly UserId[]): Promise<UserNotes> {
  const user_ids = [...new Set(userIds.flatMap((id) => positiveId(id) ?? []))].slice(0, MOST_NOTES);
  if (user_ids.length === 0) return {};
  const notes: UserNote[] = recordsOf(await answerOf(getApiUserNotes({ query: { user_ids } })));
  return Object.fromEntries(notes.map(({ target_user_id, note }) => [target_user_id, note ?? '']));
}

export async function updateFriendNote(userId: UserId, note: string): Promise<void> {
  await answerOf(putApiUserNotesByUserId({ path: { user_id: userId }, body: { note } }));
}

export const hasUserNote = (notes: UserNotes, userId: UserId): boolean => Object.hasOwn(notes, userId);

export const resolveUserNote = (notes: UserNotes, userId: UserId, fallback = ''): string =>
  (hasUserNote(notes, userId) ? notes[userId] : undefined) ?? fallback;
