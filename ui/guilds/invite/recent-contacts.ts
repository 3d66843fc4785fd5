/*
 * Builds the rows for inviting recent contacts out of the items that conversationItems returns,
 * dropping the system's and laying the friend's own data over the rest.
 */
import { conversationItems } from '../../messaging/conversations/conversation-list.ts';
import type { Conversation } from '../../messaging/session/sdk.ts';
import type { InviteContact } from '../../service/guild/guild-invite.ts';
import type { Friend } from '../../service/people/friend.ts';

/** The peers of the direct chats, friends under their remark. The system's own account can't be invited. */
export function recentContacts(conversations: readonly Conversation[], friends: readonly Friend[]): InviteContact[] {
  // Keyed by the id as a string, the form in which the items' ids are looked up below.
  const known = new Map(friends.map((friend) => [String(friend.user_id), friend]));
  return conversationItems(conversations, friends)
    .filter(({ isSystem }) => !isSystem)
    .map(({ id, avatar, name, lastMessage, status }) => {
      const friend = known.get(id);
      // An empty remark falls through to the nickname, then to the conversation's name.
      return {
        id,
        avatar: friend?.avatar || avatar,
        name: friend?.remark || friend?.nickname || name,
        secondary: lastMessage || '最近私信',
        online: status === 'online',
      };
    });
}
