/*
 * Lists the user's friends beside the home page, with a search field and the layers that open from
 * a row. Entries from the hook are filtered and grouped into rows for a virtual list. A click on a
 * row opens the card, a right click the menu, and these lead on to the profile, the report or a
 * chat. All of this runs through two states: which layer is open, and which friend was pressed and
 * where.
 */
import { type MouseEvent, useState } from 'react';
import { Field } from '../../kit/controls/field.tsx';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { FriendsIcon, SearchIcon, UserPlusIcon } from '../../kit/display/icons.ts';
import { VirtualList } from '../../kit/display/virtual-list.tsx';
import type { Anchor } from '../../kit/layers/place.ts';
import { onDemand } from '../../kit/on-demand.tsx';
import { textOf } from '../../kit/record.ts';
import { openDirectChat } from '../../messaging/direct-message-origin-store.ts';
import { FriendProfileModal, ReportReasonModal, UserPopupCard } from '../../screens.ts';
import { useUser } from '../../service/session/current-user.ts';
import { ColumnHeader } from './column-header.tsx';
import { FriendContextMenu } from './friend-context-menu.tsx';
import { type FriendPanelEntry, friendRows } from './friend-entries.ts';
import { FriendRow } from './friend-row.tsx';
import { useFriendEntries } from './use-friend-entries.ts';

/**
 * The dialog's code is imported dynamically, apart from the panel's own.
 */
const AddFriendModal = onDemand(async () => (await import('./add-friend-modal.tsx')).AddFriendModal);

type Layer = 'card' | 'profile' | 'menu' | 'report' | 'add';

export function FriendPanel() {
  const { entries, saveNote } = useFriendEntries();
  const myId = textOf(useUser().data?.id);
  const [search, setSearch] = useState('');
  const rows = friendRows(entries, search);

  /** One menu or dialog is open at a time, for the friend who was clicked last. */
  const [layer, setLayer] = useState<Layer>();
  // Closing a layer leaves this value in place, so the card can hand over to the profile, or the
  // menu to the report, for the same friend.
  const [pressed, setPressed] = useState<{ entry: FriendPanelEntry; anchor: Anchor }>();
  // Looked up again by id at each render, so a saved note or a new status shows in an open layer.
  // If the friend has dropped out of the list, the entry from the time of the click stands in.
  const friend = entries.find(({ id }) => id === pressed?.entry.id) ?? pressed?.entry;
  const close = () => setLayer(undefined);

  const openCard = ({ currentTarget }: MouseEvent, entry: FriendPanelEntry) => {
    // The card is anchored to the top left corner of the clicked row, not to the pointer as the
    // menu is.
    const { x, y } = currentTarget.getBoundingClientRect();
    setPressed({ entry, anchor: { x, y } });
    setLayer('card');
  };
  const openMenu = (event: MouseEvent, entry: FriendPanelEntry) => {
    // Keeps the browser's own context menu from opening as well.
    event.preventDefault();
    setPressed({ entry, anchor: { x: event.clientX, y: event.clientY } });
    setLayer('menu');
  };
  const openChat = () => {
    // The open card, profile or menu is closed first, so it doesn't stay over the chat.
    close();
    if (friend) openDirectChat(friend.id, myId);
  };

  // The row heights given to the list must agree with what is drawn: 36 for a header matches its
  // h-9 class, and 56 is for a friend. The empty state tells a search without matches from having
  // no friends. The menu has no open flag, so it gets an anchor only while it is the current
  // layer.
  return (
    <aside aria-label="好友" className="flex w-64 shrink-0 flex-col border-line border-l bg-panel">
      <ColumnHeader icon={<FriendsIcon />} title="好友" />
      <div className="flex gap-2 px-3 pt-3 pb-1">
        <Field
          aria-label="搜索昵称/ID"
          placeholder="搜索昵称/ID"
          end={<SearchIcon />}
          value={search}
          onChange={setSearch}
          className="min-w-0 grow text-note"
          boxClassName="h-8 rounded-full outline-transparent focus-within:outline-1"
        />
        <IconButton label="添加好友" look="filled" onClick={() => setLayer('add')}>
          <UserPlusIcon />
        </IconButton>
      </div>
      {rows.length === 0 ? (
        <EmptyState icon={<FriendsIcon />} title={search ? '未找到好友' : '暂无好友'} className="grow" />
      ) : (
        <VirtualList
          label="好友列表"
          items={rows}
          itemKey={(row) => row.id}
          rowHeight={(row) => ('status' in row ? 56 : 36)}
          className="min-h-0 grow px-1.5 pb-2"
        >
          {(row) =>
            'status' in row ? (
              <FriendRow entry={row} onClick={openCard} onContextMenu={openMenu} />
            ) : (
              <h3 className="flex h-9 items-end justify-between px-2.5 pb-1 text-hint text-faint">
                {row.title}
                <span>{row.count}</span>
              </h3>
            )
          }
        </VirtualList>
      )}

      <AddFriendModal open={layer === 'add'} onClose={close} />
      <UserPopupCard
        open={layer === 'card'}
        onClose={close}
        friend={friend}
        anchorRect={pressed?.anchor}
        onAvatarClick={() => setLayer('profile')}
        onMessage={openChat}
      />
      <FriendProfileModal
        open={layer === 'profile'}
        onClose={close}
        friend={friend}
        currentUserId={myId}
        isFriend
        canEditNote
        onUpdateNote={(note) => friend && saveNote(friend.id, note)}
        onMessage={openChat}
      />
      <FriendContextMenu
        anchor={layer === 'menu' ? pressed?.anchor : undefined}
        onClose={close}
        onMessage={openChat}
        onReport={() => setLayer('report')}
      />
      <ReportReasonModal
        open={layer === 'report'}
        onClose={close}
        target={friend && { type: 'user', id: friend.id }}
        context={{ source: 'friend_panel', target_name: friend?.name }}
      />
    </aside>
  );
}
