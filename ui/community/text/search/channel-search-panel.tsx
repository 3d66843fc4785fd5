/*
 * Filters what is already loaded on the client: the message rows in the channel's log, and the
 * guild's members page by page. The typed text becomes a normalized key, and both lists are
 * searched with it through indexes that are rebuilt only when their data change. The active tab
 * decides which result list is shown and counted. Choosing a message hands its id to the parent,
 * while choosing a member opens a direct chat with this channel as its origin. Further member
 * pages load only as the member list is scrolled.
 */
import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useMemo, useRef, useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { CloseButton } from '../../../kit/controls/close-button.tsx';
import { SearchBox } from '../../../kit/controls/search-box.tsx';
import { Tabs } from '../../../kit/controls/tabs.tsx';
import { EmptyState } from '../../../kit/display/empty-state.tsx';
import { SearchIcon } from '../../../kit/display/icons.ts';
import { LoadingLine } from '../../../kit/display/loading-state.tsx';
import { VirtualList } from '../../../kit/display/virtual-list.tsx';
import { useStable } from '../../../kit/hooks/use-stable.ts';
import { recordsOf } from '../../../kit/record.ts';
import { useStore } from '../../../kit/store.ts';
import { openDirectChat } from '../../../messaging/direct-message-origin-store.ts';
import type { MessageLog } from '../../../messaging/messages/message-log.ts';
import { guildMembersQuery, MEMBER_PAGE_SIZE } from '../../../service/guild/guild-members.ts';
import { displayName, type SenderNames } from '../senders.ts';
import { type ChannelPlace, nextPageWithin } from '../side-panel.tsx';
import { indexMembers, indexMessages, search, searchKey } from './channel-search.ts';
import { MESSAGE_RESULT_HEIGHT, MemberResult, MessageResult, memberResultHeight } from './search-results.tsx';

/**
 * `as const` keeps the values as literals, so the type of `tab` is "messages" or "members", and
 * both can index `NO_RESULTS`.
 */
const TABS = [
  { value: 'messages', label: '聊天' },
  { value: 'members', label: '成员' },
] as const;

/**
 * Picked by tab, then by whether there is a search key: without a key an empty list means that
 * nothing is loaded, not that nothing matches.
 */
const NO_RESULTS = {
  messages: { withKey: '没有匹配的聊天消息', withoutKey: '暂无可搜索聊天消息' },
  members: { withKey: '没有匹配的成员', withoutKey: '暂无可搜索成员' },
};

/**
 * A zero basis and minimum height keep the list within the panel's remaining height, however many
 * rows it has. Otherwise the flex column would grow with its content.
 */
const LIST = 'min-h-0 grow basis-0 px-1.5 pb-2';

interface ChannelSearchPanelProps {
  place: ChannelPlace;
  currentUserId: string;
  log: MessageLog;
  names: SenderNames;
  onMessageSelect: (id: string) => void;
  onClose: () => void;
}

/** Searches the messages that the channel has loaded, and the loaded members of its guild. */
export function ChannelSearchPanel({ place, currentUserId, log, names, onClose, ...on }: ChannelSearchPanelProps) {
  const [query, setQuery] = useState('');
  const [tab, setTab] = useState<(typeof TABS)[number]['value']>('messages');
  const field = useRef<HTMLInputElement>(null);
  // The empty dependency list moves the focus to the field once, when the panel opens, and not
  // again while the user works elsewhere in it.
  useEffect(() => field.current?.focus(), []);
  // Only the key drives the search. A query of spaces gives an empty key, so everything is listed,
  // yet the clear button still appears because it tests `query`.
  const key = searchKey(query);

  const rows = useStore(log, (state) => state.rows);
  // Two memos for each list: new rows or names rebuild the index, while a keystroke only filters
  // it.
  const messageIndex = useMemo(() => indexMessages(rows, names), [rows, names]);
  const messages = useMemo(() => search(messageIndex, key), [messageIndex, key]);
  // The next page is requested when less than 96 remains below the scroll position of the member
  // list. A loaded page changes `pages.data`, which rebuilds the index and applies the current key
  // to the new members.
  const pages = useInfiniteQuery(guildMembersQuery(place.guildId, 'channel-search', MEMBER_PAGE_SIZE));
  const memberIndex = useMemo(() => indexMembers(recordsOf(pages.data)), [pages.data]);
  const members = useMemo(() => search(memberIndex, key), [memberIndex, key]);
  // Counts matches among loaded items only, so the number of members can rise as more pages
  // arrive.
  const found = (tab === 'messages' ? messages : members).length;

  // The parent may pass a new callback on each render. The result rows are memoized, so a changing
  // `onSelect` would render all the visible ones again.
  const selectMessage = useStable(on.onMessageSelect);
  const selectMember = useStable((id: string) => openDirectChat(id, currentUserId, place));

  return (
    <aside aria-label="频道搜索" className="flex w-90 shrink-0 flex-col bg-panel">
      <header className="flex h-12 shrink-0 items-center justify-between pr-2.5 pl-4">
        <h2 className="text-lead font-semibold">频道搜索</h2>
        <CloseButton label="关闭搜索" onClick={onClose} />
      </header>
      <SearchBox
        ref={field}
        placeholder="搜索聊天或成员"
        value={query}
        onChange={setQuery}
        clearLabel={false}
        className="mx-4 shrink-0"
      />
      <Tabs label="搜索范围" tabs={TABS} value={tab} onChange={setTab} className="mx-4 mt-3 border-b border-line" />
      <div className="flex h-10 shrink-0 items-center justify-between pr-2 pl-4">
        <p aria-live="polite" className="text-hint text-faint">
          {key ? `找到 ${found} 条结果` : '输入关键词可缩小范围'}
        </p>
        {query && (
          <Button
            look="ghost"
            size="s"
            onClick={() => {
              setQuery('');
              // The clear button disappears with the query, and the keyboard focus would be lost
              // with it.
              field.current?.focus();
            }}
          >
            清空
          </Button>
        )}
      </div>
      {found === 0 &&
        (tab === 'members' && pages.isLoading ? (
          <LoadingLine />
        ) : (
          <EmptyState icon={<SearchIcon />} title={NO_RESULTS[tab][key ? 'withKey' : 'withoutKey']} className="mt-16" />
        ))}
      {found > 0 && tab === 'messages' && (
        <VirtualList
          label="聊天"
          items={messages}
          itemKey={({ id }) => id}
          rowHeight={MESSAGE_RESULT_HEIGHT}
          topKey={key}
          className={LIST}
        >
          {(message) => (
            <MessageResult message={message} author={displayName(message, names)} onSelect={selectMessage} />
          )}
        </VirtualList>
      )}
      {found > 0 && tab === 'members' && (
        <VirtualList
          label="成员"
          items={members}
          itemKey={({ user_id }) => user_id}
          rowHeight={memberResultHeight}
          topKey={key}
          onScroll={nextPageWithin(96, pages)}
          footer={pages.isFetchingNextPage && <LoadingLine />}
          className={LIST}
        >
          {(member) => <MemberResult member={member} onSelect={selectMember} />}
        </VirtualList>
      )}
    </aside>
  );
}
