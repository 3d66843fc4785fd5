import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { refreshFriends } from '../../service/people/friend-queries.ts';
import { useIM } from '../session/im.ts';
import { ChatContent } from './chat-content.tsx';
import { ChatSidebar } from './chat-sidebar.tsx';
import type { FriendsTab } from './friends-panel.tsx';

interface Panes {
  activeTab: FriendsTab;
  selectedUserId: string | undefined;
  searchQuery: string;
  showAddFriend: boolean;
}

const AT_FIRST: Panes = { activeTab: 'online', selectedUserId: undefined, searchQuery: '', showAddFriend: false };

/**
 * The two panes of the chat, and the way to open one with somebody from outside:
 * `const [panes, openWith] = useChatPanes(onReconnect);`
 */
export function useChatPanes(onReconnect?: () => void): [panes: ReactNode, openWith: (userId: string) => void] {
  const [panes, setPanes] = useState(AT_FIRST);
  const change = (changed: Partial<Panes>) => setPanes((now) => ({ ...now, ...changed }));
  const { selectedUserId, searchQuery } = panes;
  const drawn = (
    <div className="flex min-h-0 grow">
      <ChatSidebar
        selectedUserId={selectedUserId}
        onSelectUser={(userId) => change({ selectedUserId: userId, showAddFriend: false })}
        searchQuery={searchQuery}
        onSearchChange={(query) => change({ searchQuery: query })}
        onReconnect={onReconnect}
      />
      <div className="flex min-w-0 grow flex-col bg-page">
        <ChatContent
          {...panes}
          onSelectUser={(userId) => change({ selectedUserId: userId })}
          onTabChange={(activeTab) => setPanes({ ...AT_FIRST, activeTab })}
          onAddFriend={() =>
            change({ selectedUserId: undefined, searchQuery: '', showAddFriend: !panes.showAddFriend })
          }
        />
      </div>
    </div>
  );
  return [drawn, useCallback((userId) => setPanes({ ...AT_FIRST, selectedUserId: userId }), [])];
}

/** Keeps the window's chat connected while `connection` is drawn; `reconnect` is there after a failure. */
export function useChatConnection(): { connection: ReactNode; reconnect: (() => void) | undefined } {
  const [attempt, setAttempt] = useState(0);
  const [failed, setFailed] = useState(false);
  return {
    connection: <Connection key={attempt} onChange={setFailed} />,
    reconnect: failed
      ? () => {
          setAttempt(attempt + 1);
          void refreshFriends();
        }
      : undefined,
  };
}

function Connection({ onChange }: { onChange: (failed: boolean) => void }) {
  const { ready, error } = useIM();
  const failed = !ready && error !== undefined;
  useEffect(() => onChange(failed), [failed, onChange]);
  return null;
}
