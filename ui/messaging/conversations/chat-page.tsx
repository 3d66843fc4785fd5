/*
 * Opens a conversation in the chat panes, either from the route's `userId` or from the desktop
 * shell's user selection, and keeps the connection mounted beside them.
 */
import { useEffect, useLayoutEffect } from 'react';
import { useDocumentTitle } from '../../kit/hooks/use-document-title.ts';
import { useRoute, useRouter } from '../../kit/router.ts';
import { desktop } from '../../service/desktop.ts';
import { ChatFrame } from './chat-frame.tsx';
import { ChatConnection, useChatPanes } from './chat-panes.tsx';

/** The chat window. */
export default function ChatPage() {
  const router = useRouter();
  const { userId } = useRoute().values;
  const [panes, openWith] = useChatPanes();

  useDocumentTitle('消息 - ZOVO');
  useLayoutEffect(() => {
    if (!userId) return;
    openWith(userId);
    // With the id gone from the route, navigating to the same user later reruns this effect.
    void router.replace('/chat');
  }, [userId, openWith, router]);
  useEffect(() => desktop.chatInternal?.onSelectUser(openWith), [openWith]);

  return (
    <ChatFrame>
      {panes}
      <ChatConnection />
    </ChatFrame>
  );
}
