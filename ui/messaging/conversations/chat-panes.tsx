/*
 * Holds the state that the chat window's two panes share and draws them from it, so a choice in
 * one pane shows in the other. Code outside the panes can open a conversation but cannot otherwise
 * change that state.
 */
import { type ReactNode, useCallback, useState } from 'react';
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
 * The two chat panes, and a function that opens a conversation with a user: `const [panes, openWith] = useChatPanes();`
 */
export function useChatPanes(): [panes: ReactNode, openWith: (userId: string) => void] {
  const [panes, setPanes] = useState(AT_FIRST);
  // Merges into the latest state rather than the rendered one, so two calls in one click both
  // count: a chosen search result clears the query and then selects the user.
  const change = (changed: Partial<Panes>) => setPanes((now) => ({ ...now, ...changed }));
  const { selectedUserId, searchQuery } = panes;
  const drawn = (
    <div className="flex min-h-0 grow">
      <ChatSidebar
        selectedUserId={selectedUserId}
        onSelectUser={(userId) => change({ selectedUserId: userId, showAddFriend: false })}
        searchQuery={searchQuery}
        onSearchChange={(query) => change({ searchQuery: query })}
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
  // Keeps one identity, since callers use it as an effect dependency. It also resets the tab, the
  // search and the add-friend view.
  return [drawn, useCallback((userId) => setPanes({ ...AT_FIRST, selectedUserId: userId }), [])];
}

/** Keeps the chat connected while mounted, without re-rendering the panes when the connection state changes. */
export function ChatConnection() {
  useIM();
  return null;
}
