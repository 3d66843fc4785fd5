import { useEffect, useLayoutEffect } from 'react';
import { ChatIcon } from '../../kit/display/icons.ts';
import { useDocumentTitle } from '../../kit/hooks/use-document-title.ts';
import { useRoute, useRouter } from '../../kit/router.ts';
import { desktop } from '../../service/desktop.ts';
import { WindowButtons } from '../../service/window/window-buttons.tsx';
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
    void router.replace('/chat');
  }, [userId, openWith, router]);
  useEffect(() => desktop.chatInternal?.onSelectUser(openWith), [openWith]);

  return (
    <div className="flex h-full flex-col">
      <ChatWindowTitleBar />
      <main className="flex min-h-0 grow flex-col">{panes}</main>
      <ChatConnection />
    </div>
  );
}

function ChatWindowTitleBar() {
  return (
    <header className="flex h-12 shrink-0 items-center gap-2 bg-rail pr-3 pl-5 text-muted [app-region:drag]">
      <ChatIcon className="size-4.5" />
      <span className="mr-auto font-medium">消息</span>
      <WindowButtons maximizable />
    </header>
  );
}
