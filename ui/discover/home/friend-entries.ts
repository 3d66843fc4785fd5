/** The rows of the friend panel, from the friend list, the private notes and the direct conversations. */
import type { ConversationItem } from '../../messaging/conversations/conversation-list.ts';
import { resolveUserNote, type UserNotes } from '../../messaging/people/user-notes.ts';
import { type Friend, friendCard, type UserCardProfile } from '../../service/people/friend.ts';

type DirectConversationDigest = Pick<ConversationItem, 'id' | 'unread' | 'lastMessage'>;

/**
 * The `status` field also tells a friend from a group header when a row is drawn, so headers must
 * not have one.
 */
export interface FriendPanelEntry extends UserCardProfile {
  status: 'online' | 'offline';
  unread?: number;
  lastMessage?: string;
}

/**
 * The id is the group's status, and it serves as a list key beside the friends' ids.
 */
interface FriendGroupHeader {
  id: string;
  title: string;
  count: string;
}

export function friendEntries(
  friends: readonly Friend[],
  notes: UserNotes,
  digests: readonly DirectConversationDigest[],
): FriendPanelEntry[] {
  // Indexed once, so each friend's conversation is found without a scan. If two digests share an
  // id, the later one wins.
  const byPeer = new Map(digests.map((digest) => [digest.id, digest]));
  return friends.map((friend) => {
    const card = friendCard(friend, resolveUserNote(notes, friend.user_id, friend.remark));
    // A friend without a conversation gets undefined for both fields.
    const { unread, lastMessage } = byPeer.get(card.id) ?? {};
    return { ...card, status: friend.online ? 'online' : 'offline', unread, lastMessage };
  });
}

/** The friends that match the untrimmed search, online ones first, each group under its header. */
export function friendRows(entries: readonly FriendPanelEntry[], search: string) {
  // A plain, case-sensitive substring test on three fields. An empty search matches every friend,
  // and a missing uid counts as empty text.
  const found = entries.filter(({ name, id, uid = '' }) => [name, id, uid].some((text) => `${text}`.includes(search)));
  const group = (
    id: FriendPanelEntry['status'],
    title: string,
    unit = '',
  ): (FriendGroupHeader | FriendPanelEntry)[] => {
    const members = found.filter(({ status }) => status === id);
    // An empty group yields no header either. Two online friends give the count "2个活跃", two
    // offline ones just "2".
    return members.length > 0 ? [{ id, title, count: `${members.length}${unit}` }, ...members] : [];
  };
  return [...group('online', '在线', '个活跃'), ...group('offline', '离线')];
}
