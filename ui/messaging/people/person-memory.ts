// A screen's local state about other users: friendships, sent friend requests and private notes.
import { createStore, type Observable } from '../../kit/store.ts';
import { answerOf } from '../../service/client.ts';
import { postApiFriendRequest } from '../../service/operations/friend.ts';
import { friendshipQuery } from '../../service/people/friend-queries.ts';
import { queryClient } from '../../service/query-client.ts';
import { withToast } from '../../service/window/with-toast.ts';
import { type UserNotes, updateFriendNote } from './user-notes.ts';

interface KnownPeople {
  /** Friend check results, by user id. */
  friends: Readonly<Record<string, boolean>>;
  requested: ReadonlySet<string>;
  /** A friend request is pending; only one is sent at a time. */
  requesting: boolean;
  /** The notes saved through this object. */
  notes: UserNotes;
}

export interface PersonMemoryOptions {
  /** The log prefix for a failed friend check; without it nothing is logged. */
  checkFailed?: string;
  /** The log prefix for a note that failed to save. */
  noteFailed?: string;
  /** The fallback toast for a failed friend request. */
  requestFailed?: string;
}

export interface PersonMemory extends Observable<KnownPeople> {
  /** Never rejects, like `addFriend`. */
  checkFriend(userId: string): Promise<void>;
  addFriend(userId: string): Promise<void>;
  /** Rejects if the note wasn't saved. */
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
      await withToast({ done: '好友申请已发送', failed: requestFailed }, async () => {
        await answerOf(postApiFriendRequest({ body: { target_user_id: Number(userId) } }));
        change({ requested: new Set(get().requested).add(userId) });
      });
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
