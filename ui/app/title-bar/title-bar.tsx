/*
 * Lays out the main window's top bar and owns the state of the dialogs opened from it. Counts,
 * network state and a downloaded update come from a module-level store, while clicks and a window
 * event choose the dialog to show. Where the desktop client has its own chat, the messages dialog
 * isn't rendered and the chat button opens that chat instead.
 */
import { useState } from 'react';
import { SearchIcon } from '../../kit/display/icons.ts';
import { Wordmark } from '../../kit/display/wordmark.tsx';
import { useStore } from '../../kit/store.ts';
import { InviteRewardModal, MessagesModal, SearchGuildModal, SettingsModal } from '../../screens.ts';
import { desktop } from '../../service/desktop.ts';
import { isRuntimeNavigationVisible, useClientOperationsConfig } from '../../service/runtime-config.ts';
import { useWindowEvent } from '../../service/window/window-events.ts';
import { useCloseFlow } from './close-flow.tsx';
import { TitleBarActions } from './title-bar-actions.tsx';
import { titleBarNews } from './title-bar-news.ts';
import { UpdateButton } from './update-button.tsx';

/**
 * A state without an entry, such as the store's initial 2, shows no label.
 */
const NETWORK_STATES: Record<number, string> = { 1: '重连中...', 3: '连接断开' };

/** The main window's title bar. It also opens the global dialogs and handles the window's close request. */
export function TitleBar() {
  const { isEnabled, section } = useClientOperationsConfig();
  // Both the feature switch and the navigation settings must allow the invitation.
  const showInvite =
    isEnabled('invite_activity') && isRuntimeNavigationVisible(section('navigation'), 'invite_activity');
  // One value for three dialogs, so opening one closes the other two.
  const [dialog, setDialog] = useState<'messages' | 'search' | 'invite'>();
  // Separate state: the bar stays usable over the settings, and opening help must not drop their unsaved edits.
  const [helpOpen, setHelpOpen] = useState(false);
  // The user whose conversation the messages dialog starts with; undefined when it is opened from
  // the button.
  const [chatWith, setChatWith] = useState<string>();
  const { unread, friendRequests, network, update } = useStore(titleBarNews);
  const closeQuestion = useCloseFlow();

  useWindowEvent('chat:open-with-user', (userId) => {
    // The desktop client opens its chat window instead.
    if (desktop.chat) return;
    // React batches both updates, so the dialog is already given the user in the render that opens
    // it.
    setChatWith(userId);
    setDialog('messages');
  });

  const close = () => {
    setDialog(undefined);
    // Without this, the next opening from the chat button would start with the previous user
    // again.
    setChatWith(undefined);
  };

  // The header drags the window, so its interactive parts opt out with no-drag. The badge adds up
  // both counts: 3 unread messages and 2 friend requests show 5.
  return (
    <header className="relative flex h-12 shrink-0 items-center bg-rail pr-3 pl-5 [app-region:drag]">
      <div className="flex items-center gap-3 [app-region:no-drag]">
        <Wordmark />
        {update && <UpdateButton version={update} />}
        {NETWORK_STATES[network] && (
          <span className="rounded-s bg-raised px-2 py-0.5 text-hint text-warning">{NETWORK_STATES[network]}</span>
        )}
      </div>
      <button
        type="button"
        onClick={() => setDialog('search')}
        className="mr-3 ml-auto flex h-8 w-[301px] items-center gap-2 rounded-full bg-raised px-3 text-note text-faint transition hover:bg-hover [app-region:no-drag]"
      >
        <SearchIcon className="size-4" />
        搜索社区...
      </button>
      <TitleBarActions
        unreadCount={unread + friendRequests}
        showInvite={showInvite}
        onOpenChat={() => (desktop.chat ? desktop.chat.open() : setDialog('messages'))}
        onOpenInvite={() => setDialog('invite')}
        onOpenHelpFeedback={() => setHelpOpen(true)}
      />
      {!desktop.chat && <MessagesModal open={dialog === 'messages'} onClose={close} initialUserId={chatWith} />}
      <SearchGuildModal open={dialog === 'search'} onClose={close} />
      <InviteRewardModal open={dialog === 'invite'} onClose={close} />
      <SettingsModal open={helpOpen} onClose={() => setHelpOpen(false)} defaultTab="help" />
      {closeQuestion}
    </header>
  );
}
