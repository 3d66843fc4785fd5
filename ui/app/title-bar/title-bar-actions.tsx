/*
 * Draws the group of buttons at the end of the title bar. It holds no state: the counts and flags
 * come in as props, and the clicks go out through callbacks.
 */
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { ChatIcon, GiftIcon, QuestionIcon } from '../../kit/display/icons.ts';
import { UnreadBadge } from '../../kit/display/unread-badge.tsx';
import { desktop } from '../../service/desktop.ts';
import { WindowButtons } from '../../service/window/window-buttons.tsx';

interface TitleBarActionsProps {
  unreadCount: number;
  showInvite: boolean;
  onOpenChat: () => void;
  onOpenInvite: () => void;
  onOpenHelpFeedback: () => void;
}

export function TitleBarActions({
  unreadCount,
  showInvite,
  onOpenChat,
  onOpenInvite,
  onOpenHelpFeedback,
}: TitleBarActionsProps) {
  // The group is excluded from the bar's drag region, where a press would move the window instead
  // of reaching a button. The badge ignores the pointer because it overlaps the chat button and
  // would otherwise take clicks meant for it.
  return (
    <div className="flex items-center gap-1 [app-region:no-drag]">
      <span className="relative">
        <IconButton label="消息" onClick={onOpenChat}>
          <ChatIcon />
        </IconButton>
        <UnreadBadge count={unreadCount} className="pointer-events-none absolute -top-1 -right-1.5" />
      </span>
      {showInvite && (
        <IconButton label="邀请有礼" onClick={onOpenInvite}>
          <GiftIcon />
        </IconButton>
      )}
      <IconButton label="帮助与反馈" onClick={onOpenHelpFeedback}>
        <QuestionIcon />
      </IconButton>
      {desktop.ipc && <span className="mx-2 h-4 w-px bg-line" />}
      <WindowButtons maximizable />
    </div>
  );
}
