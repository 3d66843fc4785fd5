import { onDemand } from '../../kit/on-demand.tsx';
import type { ChatConversationProps } from '../../messaging/conversations/chat-conversation.tsx';

/** The direct chat beside a profile or a call. Loaded lazily, because its editor is heavy. */
export const CompanionChat = onDemand<ChatConversationProps>(async () => {
  const { ChatConversation } = await import('../../messaging/conversations/chat-conversation.tsx');
  return (chat) => <ChatConversation {...chat} surface="companion" />;
});
