// The signed-in user's direct conversations and friend requests, from the chat SDK.
import { disposables } from '../../kit/disposables.ts';
import { oneMore, throttle } from '../../kit/flow.ts';
import { textOf } from '../../kit/record.ts';
import { createStore, type Observable, whileObserved } from '../../kit/store.ts';
import { type Friend, friendName } from '../../service/people/friend.ts';
import { refreshFriends } from '../../service/people/friend-queries.ts';
import { avatarUrl } from '../../service/pictures/cdn-url.ts';
import { getDirectConversationId, peerOfConversation } from '../formats/conversation-id.ts';
import {
  isSystemMessageAccount,
  parseSystemNotificationPayload,
  SYSTEM_MESSAGE_AVATAR,
  SYSTEM_MESSAGE_NAME,
} from '../formats/system-notice.ts';
import { withoutEscapes } from '../formats/without-escapes.ts';
import { imSession } from '../session/im.ts';
import type { IMSession } from '../session/im-session.ts';
import {
  type ChatClient,
  type Conversation,
  type FriendApplication,
  type IMEvent,
  type Profile,
  TYPES,
} from '../session/sdk.ts';
import { conversationsOf } from '../unread-reader.ts';

/** A row of the list. */
export interface ConversationItem {
  /** The peer's user id. */
  id: string;
  conversationID: string;
  avatar: string;
  name: string;
  status: 'online' | 'offline';
  unread: number;
  lastMessage: string;
  /**
   * System rows sort first and always show as online.
   */
  isSystem: boolean;
}

export interface ConversationList {
  /** Direct conversations in the SDK's order; undefined until loaded. */
  conversations?: readonly Conversation[];
  /** Received friend requests; undefined until the first attempt to load them has ended. */
  requests?: readonly FriendApplication[];
  /**
   * The SDK's unread count, or else the length of its whole application list, including those
   * `requests` leaves out. Zero until loaded.
   */
  requestCount: number;
}

const FRIEND_CHANGES: readonly IMEvent[] = [
  'FRIEND_LIST_UPDATED',
  'FRIEND_APPLICATION_LIST_UPDATED',
  'BLACKLIST_UPDATED',
];
/**
 * These reload the conversations alone, and throttled, as messages can arrive in bursts.
 */
const CONVERSATION_CHANGES: readonly IMEvent[] = [
  'CONVERSATION_LIST_UPDATED',
  'CONVERSATION_GROUP_LIST_UPDATED',
  'CONVERSATION_IN_GROUP_UPDATED',
  'MESSAGE_RECEIVED',
];
/** Throttle interval for reloading the list. */
const READ_PAUSE = 500;

interface ConversationListStore extends Observable<ConversationList> {
  /** Resolves once the list is at least as recent as this call. Never rejects. */
  reload(): Promise<void>;
}

/** Listens to the session only while it has subscribers. */
export function createConversationList(
  session: Pick<IMSession, 'getIM' | 'isIMReady' | 'onIMEvent' | 'readiness'> = imSession,
): ConversationListStore {
  const state = createStore<ConversationList>({ requestCount: 0 });
  // Merges into the current state, because the two loads run side by side and each sets its own
  // fields.
  const change = (changed: Partial<ConversationList>) => state.set((now) => ({ ...now, ...changed }));

  // Wraps a read so that it never rejects: errors are logged, and without a ready session it ends
  // with the state unchanged. A call during a pending read leads to one more read, since the
  // pending answer may already be out of date.
  const reader = (read: (im: ChatClient) => Promise<void>) =>
    oneMore(async () => {
      const im = session.isIMReady() ? session.getIM() : undefined;
      if (im) await read(im).catch((error) => console.error('[ChatSidebar] loadConversationsAndBadges 失败:', error));
    });
  const loadConversations = reader(async (im) => {
    const conversations = conversationsOf(await im.getConversationList());
    // Conversations without a peer, such as groups, are dropped.
    change({ conversations: conversations.filter((one) => peerOfConversation(one.conversationID)) });
  });
  const loadRequests = reader(async (im) => {
    try {
      const { friendApplicationList = [], unreadCount } = (await im.getFriendApplicationList()).data;
      change({
        requests: friendApplicationList.filter(({ type }) => type === TYPES.SNS_APPLICATION_SENT_TO_ME),
        requestCount: unreadCount ?? friendApplicationList.length,
      });
    } finally {
      // Ends the loading state after a failed first attempt; requests loaded earlier are kept. The
      // error itself still reaches the reader's `catch`.
      if (!state.get().requests) change({ requests: [] });
    }
  });
  const loadConversationsAndBadges = async () => void (await Promise.all([loadConversations(), loadRequests()]));

  // Runs when the store gains its first subscriber; the returned function undoes it all when the
  // last one leaves.
  function watch() {
    const watching = disposables();
    const loadSoon = throttle(READ_PAUSE, loadConversations);
    // Stops a delayed reload from starting after the last subscriber has left.
    watching.add(loadSoon.cancel);
    for (const event of CONVERSATION_CHANGES) watching.add(session.onIMEvent(event, loadSoon));
    for (const event of FRIEND_CHANGES) watching.add(session.onIMEvent(event, loadConversationsAndBadges));
    // The rows take their online state from the friends query, which has to be refreshed
    // separately from the SDK's lists.
    watching.add(session.onIMEvent('FRIEND_LIST_UPDATED', refreshFriends));
    watching.add(
      session.onIMEvent('PROFILE_UPDATED', (profiles) => {
        // Before the first load there is nothing to patch.
        const { conversations } = state.get();
        if (conversations) change({ conversations: withProfiles(conversations, profiles) });
      }),
    );
    // Covers a session that becomes ready later; the direct call below covers one that is ready
    // now and does nothing otherwise.
    watching.add(session.readiness.subscribe(loadConversationsAndBadges));
    loadConversationsAndBadges();
    return watching.dispose;
  }

  return { ...whileObserved(state, watch), reload: loadConversationsAndBadges };
}

export const conversationList = createConversationList();

/**
 * Applies changed profiles without another read. A profile with an empty nick keeps the
 * conversation's old one, and conversations of other peers keep their object identity.
 */
function withProfiles(conversations: readonly Conversation[], profiles: readonly Profile[]): Conversation[] {
  const changed = new Map(profiles.map((profile) => [profile.userID, profile]));
  return conversations.map((one) => {
    const profile = changed.get(peerOfConversation(one.conversationID) ?? '');
    const nick = profile?.nick || one.userProfile?.nick;
    return profile ? { ...one, userProfile: { ...one.userProfile, ...profile, nick } as Profile } : one;
  });
}

function itemOf({
  conversationID,
  userProfile,
  lastMessage,
  unreadCount,
}: Conversation): Omit<ConversationItem, 'status'> {
  const id = peerOfConversation(conversationID) ?? '';
  // System rows take a fixed name and avatar in place of the profile's. Other names fall back from
  // the profile's nick to the sender's and then to the peer's id.
  const isSystem = isSystemMessageAccount(id);
  // The last message may be the user's own, with the user's own name.
  const sender = (lastMessage?.fromAccount ?? id) === id ? lastMessage?.nick : '';
  return {
    id,
    conversationID,
    isSystem,
    avatar: isSystem ? SYSTEM_MESSAGE_AVATAR : avatarUrl(userProfile?.avatar),
    name: isSystem ? SYSTEM_MESSAGE_NAME : userProfile?.nick || sender || id,
    unread: unreadCount || 0,
    lastMessage: previewOf(lastMessage, isSystem),
  };
}

/**
 * No payload gives an empty preview, and text is shown without its escapes. Other types show a
 * placeholder, except a system notice whose payload yields a title.
 */
function previewOf(message: Conversation['lastMessage'], isSystem: boolean): string {
  if (!message?.payload) return '';
  if (message.type === TYPES.MSG_TEXT) return withoutEscapes(textOf(message.payload.text));
  return (isSystem && parseSystemNotificationPayload(message.payload.data)?.title) || '[消息]';
}

/** The rows: system notices first, and last the selected friend if that conversation has no messages yet. */
export function conversationItems(
  conversations: readonly Conversation[],
  friends: readonly Friend[],
  selectedUserId?: string,
): ConversationItem[] {
  // Keyed by string, because friends have numeric ids while peers and the selection are strings.
  const known = new Map(friends.map((friend) => [String(friend.user_id), friend]));
  const items = conversations.map(itemOf);
  const selected = selectedUserId === undefined ? undefined : known.get(selectedUserId);
  // Adds a row only for a friend who has none yet; a selected stranger gets no row.
  if (selected && selectedUserId && !items.some(({ id }) => id === selectedUserId)) {
    items.push({
      id: selectedUserId,
      conversationID: getDirectConversationId(selectedUserId),
      isSystem: false,
      avatar: avatarUrl(selected.avatar),
      name: friendName(selected),
      unread: 0,
      lastMessage: '',
    });
  }
  // `items` is a new array, so sorting in place leaves the store's list alone. The sort is stable:
  // within the system rows and within the others the given order stays, which keeps an added
  // friend last.
  return items
    .sort((a, b) => Number(b.isSystem) - Number(a.isSystem))
    .map((item) => ({ ...item, status: item.isSystem || known.get(item.id)?.online ? 'online' : 'offline' }));
}
