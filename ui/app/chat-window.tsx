import { type ReactNode, useLayoutEffect, useState } from 'react';
import { EmptyState } from '../kit/display/empty-state.tsx';
import { ChatFrame } from '../messaging/conversations/chat-frame.tsx';
import { watchUser } from '../messaging/session/im.ts';
import { hasToken } from '../service/session/tokens.ts';

/**
 * Keeps the chat window open and empty while nobody is signed in. The providers are among the children: without a
 * session their requests would fail, and a failed one signs out the main window.
 */
export function ChatWindow({ children }: { children: ReactNode }) {
  const [signedIn, setSignedIn] = useState(hasToken);
  // A layout effect, so that it runs before the children start to use the chat.
  useLayoutEffect(() => watchUser(() => setSignedIn(false)), []);
  if (signedIn) return children;
  return (
    <ChatFrame>
      <EmptyState title="登录后查看消息" className="grow bg-page" />
    </ChatFrame>
  );
}
