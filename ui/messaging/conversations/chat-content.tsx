import { ChatConversation } from './chat-conversation.tsx';
import { FriendsPanel, type FriendsPanelProps } from './friends-panel.tsx';
import { usePeerName } from './peer-name.ts';

interface ChatContentProps extends FriendsPanelProps {
  selectedUserId: string | undefined;
}

/** The right pane: a conversation, or the friends while none is open. */
export function ChatContent({ selectedUserId, ...friends }: ChatContentProps) {
  const name = usePeerName(selectedUserId);
  return selectedUserId && !friends.showAddFriend ? (
    <ChatConversation selectedUserId={selectedUserId} userName={name} />
  ) : (
    <FriendsPanel {...friends} />
  );
}
