/*
 * Draws the left pane of the chat window from the conversation store, the friends query and the
 * outage state. Selection and search text belong to the parent and change through its callbacks,
 * while the open person card is kept here. A non-blank query swaps the conversations for
 * `SearchResults`, which runs its own message search. Without a query the pane shows the loaded
 * conversations or their empty state, and before they have loaded an outage hint or skeleton rows.
 */
import { type MouseEvent, useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { Row } from '../../kit/controls/row.tsx';
import { SearchBox } from '../../kit/controls/search-box.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { UsersIcon } from '../../kit/display/icons.ts';
import { Skeleton } from '../../kit/display/skeleton.tsx';
import { UnreadBadge } from '../../kit/display/unread-badge.tsx';
import { VirtualList } from '../../kit/display/virtual-list.tsx';
import { useStore } from '../../kit/store.ts';
import { AvatarRow } from '../../service/people/avatar-row.tsx';
import { type Friend, friendCard, friendName } from '../../service/people/friend.ts';
import { useFriends } from '../../service/people/friend-queries.ts';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { avatarUrl } from '../../service/pictures/cdn-url.ts';
import { useUser } from '../../service/session/current-user.ts';
import { OutageHint } from '../messages/outage-hint.tsx';
import { imOutage } from '../session/im.ts';
import { type ConversationItem, conversationItems, conversationList } from './conversation-list.ts';
import { ConversationRow } from './conversation-row.tsx';
import { createMessageSearch } from './message-search.ts';
import { PersonCards, type ShownPerson } from './person-cards.tsx';

interface ChatSidebarProps {
  /**
   * Undefined marks the friends row as the current one.
   */
  selectedUserId: string | undefined;
  onSelectUser: (userId: string | undefined) => void;
  searchQuery: string;
  onSearchChange: (query: string) => void;
}

/**
 * One shared array, so that the default for missing friends keeps its identity between renders and
 * the memo of `items` holds.
 */
const NOBODY: Friend[] = [];

/** Search, friends and conversations, at the left of the chat window. */
export function ChatSidebar({ selectedUserId, onSelectUser, searchQuery, onSearchChange }: ChatSidebarProps) {
  const { conversations, requestCount } = useStore(conversationList);
  const { data: friends = NOBODY } = useFriends();
  const outage = useStore(imOutage);
  const { data: user } = useUser();
  const [person, setPerson] = useState<ShownPerson>();
  // Stays undefined until the conversations have loaded, which is how the code below tells loading
  // from an empty list. The selection is an input because a selected friend without messages gets
  // a row too.
  const items = useMemo(
    () => conversations && conversationItems(conversations, friends, selectedUserId),
    [conversations, friends, selectedUserId],
  );

  // Read through a ref, so that the rows' callbacks stay stable and unchanged rows don't re-render.
  const latest = useRef({ friends, onSelectUser });
  // Has no dependency list, so it runs after each commit and the stable callbacks below see the
  // latest friends and handler.
  useLayoutEffect(() => {
    latest.current = { friends, onSelectUser };
  });
  const select = useCallback((userId: string) => latest.current.onSelectUser(userId), []);
  // A friend gets the full card; anyone else gets one made from the row, with the user id standing
  // in for the UID. Row ids are strings, hence the conversion of `user_id`. The anchor is measured
  // at the click, so it is the avatar's position at that moment.
  const openCard = useCallback((item: ConversationItem, { currentTarget }: MouseEvent) => {
    const friend = latest.current.friends.find(({ user_id }) => String(user_id) === item.id);
    const { id, name, avatar } = item;
    setPerson({
      profile: friend ? friendCard(friend) : { id, uid: id, name, avatar },
      anchorRect: currentTarget.getBoundingClientRect(),
    });
  }, []);

  return (
    <nav aria-label="会话" className="flex w-66 shrink-0 flex-col bg-panel px-2 pt-3">
      <SearchBox
        placeholder="搜索消息"
        value={searchQuery}
        onChange={onSearchChange}
        className="mx-1.5 mb-3 shrink-0"
      />
      <Row
        icon={<UsersIcon />}
        on={!selectedUserId}
        end={<UnreadBadge count={requestCount} withShadow={false} />}
        onClick={() => {
          // The query has to go too, because a non-blank one keeps the search results in place of
          // the conversations.
          onSearchChange('');
          onSelectUser(undefined);
        }}
        className="mb-1 h-10 shrink-0"
      >
        好友
      </Row>
      {/* An open conversation shows its own outage hint. */}
      {outage && items && !selectedUserId && <OutageHint strip className="mb-1" />}
      {searchQuery.trim() ? (
        <SearchResults
          query={searchQuery}
          items={items ?? []}
          friends={friends}
          onSelect={(userId) => {
            // Clearing the query unmounts these results and brings the conversation list back,
            // with the chosen user selected.
            onSearchChange('');
            onSelectUser(userId);
          }}
        />
      ) : items ? (
        items.length > 0 ? (
          <VirtualList
            label="会话列表"
            items={items}
            itemKey={({ id }) => id}
            rowHeight={64}
            className="-mx-2 min-h-0 grow px-2 pb-3"
          >
            {(item) => (
              <ConversationRow
                item={item}
                selected={item.id === selectedUserId}
                onSelect={select}
                onAvatarClick={openCard}
              />
            )}
          </VirtualList>
        ) : (
          <EmptyState title="还没有消息" className="grow pb-20" />
        )
      ) : outage ? (
        <OutageHint className="grow pb-20" />
      ) : (
        <SkeletonRows />
      )}
      <PersonCards
        person={person}
        onClose={() => setPerson(undefined)}
        placement="right"
        currentUserId={user && String(user.id)}
        isFriend
      />
    </nav>
  );
}

/**
 * The widths double as React keys, so they must stay distinct. Each placeholder is as tall as a
 * real row, 64 pixels at the default spacing, so the list doesn't jump when it loads.
 */
const SkeletonRows = () =>
  [80, 56, 72, 64, 88].map((width) => (
    <div key={width} className="flex h-16 items-center gap-4 px-3">
      <Skeleton round className="size-10" />
      <div className="grid gap-2">
        <div style={{ width }}>
          <Skeleton />
        </div>
        <Skeleton className="h-2.5 w-34" />
      </div>
    </div>
  ));

interface SearchResultsProps {
  query: string;
  items: readonly ConversationItem[];
  friends: readonly Friend[];
  onSelect: (userId: string) => void;
}

/**
 * Shows a single status line while searching, after an error or without hits, and otherwise a
 * button for each hit.
 */
function SearchResults({ query, items, friends, onSelect }: SearchResultsProps) {
  // The initializer creates one search per mount, which then serves each change of the query. A
  // blank query unmounts the component, so the next search starts with a new one.
  const [search] = useState(() => createMessageSearch());
  // What `ask` returns becomes the effect's cleanup, so it must be a function or undefined.
  useLayoutEffect(() => search.ask(query), [search, query]);
  const { searching, error, hits } = useStore(search);

  if (searching || error || hits.length === 0) {
    const text = searching ? '搜索中...' : error || '未找到相关聊天记录';
    return (
      <p role={error ? 'alert' : 'status'} className="px-3 py-8 text-center text-note text-faint">
        {text}
      </p>
    );
  }
  return (
    <section aria-label="聊天记录" className="-mx-2 min-h-0 grow overflow-y-auto px-2 pb-3">
      <h2 className="px-2.5 py-1.5 text-hint text-faint">聊天记录</h2>
      {hits.map(({ conversationID, userID, text }) => {
        // Name and avatar come from the conversation row if there is one, then from the friend,
        // and the name finally falls back to the bare user id. The row's avatar is already a URL,
        // while the friend's still has to go through `avatarUrl`.
        const item = items.find(({ id }) => id === userID);
        const friend = friends.find(({ user_id }) => String(user_id) === userID);
        return (
          <button
            key={conversationID}
            type="button"
            onClick={() => onSelect(userID)}
            className="block w-full rounded-s pr-2.5 text-left transition-colors hover:bg-hover/60"
          >
            <AvatarRow
              size={40}
              avatar={
                <UserAvatar userId={userID} avatar={item?.avatar ?? avatarUrl(friend?.avatar)} className="size-full" />
              }
            >
              <span className="min-w-0 grow leading-snug">
                <b className="block truncate font-medium">{item?.name ?? (friend ? friendName(friend) : userID)}</b>
                <span className="block truncate text-hint text-muted">{text}</span>
              </span>
            </AvatarRow>
          </button>
        );
      })}
    </section>
  );
}
