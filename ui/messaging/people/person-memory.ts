// What a screen has learnt of people and done to them: friendships, friend requests and private notes.
import { createStore, type Observable } from '../../kit/store.ts';
import { answerOf, getErrorMessage } from '../../service/client.ts';
import { postApiFriendRequest } from '../../service/operations/friend.ts';
import { friendshipQuery } from '../../service/people/friend-queries.ts';
import { queryClient } from '../../service/query-client.ts';
import { toast } from '../../service/window/toast-store.ts';
import { type UserNotes, updateFriendNote } from './user-notes.ts';

interface KnownPeople {
  /** By user id, for those who were checked. */
  friends: Readonly<Record<string, boolean>>;
  requested: ReadonlySet<string>;
  /** A friend request is on its way; there is one at a time. */
  requesting: boolean;
  /** Those saved through this memory. */
  notes: UserNotes;
}

export interface PersonMemoryOptions {
  /** What the log says before the error of a failed friend check; nothing is logged without it. */
  checkFailed?: string;
  /** The same for a note that wasn't saved. */
  noteFailed?: string;
  /** The notice of a failed friend request for which the service gives no reason. */
  requestFailed?: string;
}

export interface PersonMemory extends Observable<KnownPeople> {
  /** Never fails, like `addFriend`. */
  checkFriend(userId: string): Promise<void>;
  addFriend(userId: string): Promise<void>;
  /** Fails when the note wasn't saved. */
  saveNote(userId: string, note: string): Promise<void>;
}

export function createPersonMemory({
  checkFailed,
  noteFailed,
  requestFailed = '发送失败',
}: PersonMemoryOptions = {}): PersonMemory {
  const { get, set, subscribe } = createStore<KnownPeople>({
    friends: {},
    requested: new Set(),
    requesting: false,
    notes: {},
  });
  const change = (changed: Partial<KnownPeople>) => set({ ...get(), ...changed });
  return {
    get,
    subscribe,
    async checkFriend(userId) {
      try {
        const isFriend = await queryClient.fetchQuery(friendshipQuery(Number(userId)));
        change({ friends: { ...get().friends, [userId]: isFriend } });
      } catch (error) {
        if (checkFailed) console.warn(checkFailed, error);
      }
    },
    async addFriend(userId) {
      if (get().requesting || get().requested.has(userId)) return;
      change({ requesting: true });
      try {
        await answerOf(postApiFriendRequest({ body: { target_user_id: Number(userId) } }));
        change({ requested: new Set(get().requested).add(userId) });
        toast('success', '好友申请已发送');
      } catch (error) {
        toast('error', getErrorMessage(error, requestFailed));
      }
      change({ requesting: false });
    },
    async saveNote(userId, note) {
      await updateFriendNote(userId, note).catch((error) => {
        if (noteFailed) console.warn(noteFailed, error);
        throw error;
      });
      change({ notes: { ...get().notes, [userId]: note } });
      void queryClient.invalidateQueries({ queryKey: ['user-notes'] });
    },
  };
}
