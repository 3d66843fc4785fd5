/*
 * Lists the people who can be invited, under one tab for recent chats and one for friends, with a
 * search box and an invite button per person. Both sources are read whichever tab is open, turned
 * into the same kind of contact and then filtered by the search text. Tab, search text and the
 * state of each invitation belong to the parent, which also does the inviting; this component just
 * reports what the user did.
 */
import { useEffect, useMemo, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { SearchBox } from '../../kit/controls/search-box.tsx';
import { Tabs } from '../../kit/controls/tabs.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { FailedState } from '../../kit/display/failed-state.tsx';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { VirtualList } from '../../kit/display/virtual-list.tsx';
import { useStore } from '../../kit/store.ts';
import { conversationList } from '../../messaging/conversations/conversation-list.ts';
import { imSession } from '../../messaging/session/im.ts';
import { filterInviteContacts, type InviteContact, toInviteContact } from '../../service/guild/guild-invite.ts';
import { AvatarRow } from '../../service/people/avatar-row.tsx';
import { useFriends } from '../../service/people/friend-queries.ts';
import { PresenceStatusBadge } from '../../service/people/presence-status.tsx';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { recentContacts } from './recent-contacts.ts';

/**
 * These values are also the keys of `lists`, so the tab picks its list directly.
 */
export type ContactTab = 'dm' | 'friends';
/** By user id. */
export type Invitations = Readonly<Record<string, 'sending' | 'invited' | undefined>>;

interface InviteContactsProps {
  tab: ContactTab;
  onTabChange: (tab: ContactTab) => void;
  search: string;
  onSearchChange: (search: string) => void;
  /**
   * A user without an entry hasn't been invited, or the invitation failed.
   */
  invitations: Invitations;
  onInvite: (contact: InviteContact) => void;
}

/** Recent chats and friends, fetched and subscribed to only while this is mounted. */
export function InviteContacts({
  tab,
  onTabChange,
  search,
  onSearchChange,
  invitations,
  onInvite,
}: InviteContactsProps) {
  const friends = useFriends();
  const chats = useRecentChats();
  // Friends feed both lists: their remarks and online state also go into the recent chats. Data
  // that hasn't arrived counts as an empty list, so the tabs can show 0 in the meantime.
  const lists = useMemo(
    () => ({
      dm: recentContacts(chats.conversations ?? [], friends.data ?? []),
      friends: (friends.data ?? []).map(toInviteContact),
    }),
    [chats.conversations, friends.data],
  );
  // Filtered after the lists are built, so the counts on the tabs stay the full ones during a
  // search.
  const found = filterInviteContacts(lists[tab], search);
  // Only the open tab's source decides between loading, failure and list. A failure to load
  // friends doesn't hide the recent chats.
  const { isLoading, isLoadingError, refetch } = tab === 'dm' ? chats : friends;

  return (
    <>
      <div className="flex items-center justify-between gap-4">
        <Tabs
          label="邀请对象"
          value={tab}
          onChange={onTabChange}
          className="pt-2"
          tabs={[
            { value: 'dm', label: `私信 ${lists.dm.length}` },
            { value: 'friends', label: `好友 ${lists.friends.length}` },
          ]}
        />
        <SearchBox placeholder="搜索" value={search} onChange={onSearchChange} className="w-52" />
      </div>
      <div className="-mx-2 my-2 grid min-h-0 grow grid-cols-1 grid-rows-1">
        {isLoading ? (
          <LoadingState className="p-5">正在加载</LoadingState>
        ) : isLoadingError ? (
          <FailedState onRetry={refetch} />
        ) : found.length === 0 ? (
          <EmptyState title={tab === 'dm' ? '暂无最近私信' : '暂无可邀请好友'} />
        ) : (
          <VirtualList
            key={tab}
            label="联系人"
            items={found}
            itemKey={({ id }) => id}
            rowHeight={() => 58}
            topKey={search}
          >
            {(contact) => <ContactRow contact={contact} state={invitations[contact.id]} onInvite={onInvite} />}
          </VirtualList>
        )}
      </div>
    </>
  );
}

/** The recent chats, shaped like a query result. Empty until the chat is ready. */
function useRecentChats() {
  const conversations = useStore(conversationList, (list) => list.conversations);
  const ready = useStore(imSession.readiness);
  // Tells "not loaded yet" from "loading brought nothing". It is set once a reload has resolved
  // and never goes back to false while mounted.
  const [tried, setTried] = useState(false);
  // Waits for the chat to be ready, and reloads again if readiness is lost and comes back.
  useEffect(() => {
    if (ready) void conversationList.reload().then(() => setTried(true));
  }, [ready]);
  // Before the chat is ready this is false, which gives neither loading nor failure but an empty
  // list. Once ready without a list, it means loading until the first reload ends and failure
  // after that. As soon as there is a list, both flags are false.
  const missing = ready && !conversations;
  return {
    conversations,
    isLoading: missing && !tried,
    isLoadingError: missing && tried,
    refetch: conversationList.reload,
  };
}

/**
 * Has no text for the undefined state, for which the button reads "邀请".
 */
const BUTTON_TEXTS = { sending: '发送中', invited: '已邀请' };

/**
 * The button is busy while sending and disabled once invited. After a failure the state is
 * undefined again, so the user can retry.
 */
function ContactRow({
  contact,
  state,
  onInvite,
}: { contact: InviteContact; state: Invitations[string] } & Pick<InviteContactsProps, 'onInvite'>) {
  // The name may be empty, in which case the row shows the user id instead.
  const { id, avatar, name, secondary, online } = contact;
  return (
    <div className="flex items-center gap-3 rounded-s pr-2 hover:bg-hover/40">
      <AvatarRow
        size={36}
        className="min-w-0 grow"
        avatar={
          <>
            <UserAvatar userId={id} avatar={avatar} className="size-full" />
            {online && <PresenceStatusBadge status="online" compact />}
          </>
        }
      >
        <span className="min-w-0">
          <span className="block truncate">{name || `用户 ${id}`}</span>
          <span className="block truncate text-hint text-faint">{secondary}</span>
        </span>
      </AvatarRow>
      <Button
        size="s"
        className="w-16"
        busy={state === 'sending'}
        disabled={state === 'invited'}
        onClick={() => onInvite(contact)}
      >
        {state ? BUTTON_TEXTS[state] : '邀请'}
      </Button>
    </div>
  );
}
