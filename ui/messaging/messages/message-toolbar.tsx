/*
 * Draws the floating reply and more buttons of a message row, plus the menu that the second one
 * opens. The popup's anchor drives both the menu and the toolbar's own visibility, and the actions
 * themselves are left to the callbacks.
 */
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { CopyIcon, MoreIcon, ReplyIcon, ShieldIcon } from '../../kit/display/icons.ts';
import { Menu, MenuItem } from '../../kit/layers/menu.tsx';
import { usePopup } from '../../kit/layers/popup.ts';

interface MessageToolbarProps {
  onReply: () => void;
  onCopy: () => void;
  onReport: () => void;
  /** The end of the row at which the toolbar appears. */
  placement?: 'left' | 'right';
}

/** The dimensions of both message menus; `getMessageContextMenuPosition` depends on them. */
export const MESSAGE_MENU = 'w-60 p-[5px] [&>button]:h-[42px]';

/** A row's hover actions. Passed to `MessageBubble` as its `toolbar`. */
export function MessageToolbar({ onReply, onCopy, onReport, placement = 'right' }: MessageToolbarProps) {
  const menu = usePopup();
  // Flips the reply arrow horizontally in the button and in the menu item when the toolbar sits on
  // the left.
  const mirrored = placement === 'left' ? '-scale-x-100' : '';
  // With no menu open, the toolbar shows only while an ancestor marked group/row is hovered or
  // holds focus. An open menu drops the invisible class, so the toolbar stays when the pointer
  // leaves the row.
  return (
    <div
      className={`absolute -top-3.5 z-10 flex rounded-s bg-raised shadow-float ${placement === 'left' ? 'left-5' : 'right-5'} ${menu.anchor ? '' : 'invisible group-focus-within/row:visible group-hover/row:visible'}`}
    >
      <IconButton label="引用" tip="top" onClick={onReply}>
        <ReplyIcon className={mirrored} />
      </IconButton>
      <IconButton label="更多" tip="top" aria-haspopup="menu" onClick={menu.toggle}>
        <MoreIcon />
      </IconButton>
      {menu.anchor && (
        <Menu anchor={menu.anchor} onClose={menu.close} align="end" className={MESSAGE_MENU}>
          <MenuItem icon={<ReplyIcon className={mirrored} />} onSelect={onReply}>
            回复
          </MenuItem>
          <MenuItem icon={<CopyIcon />} onSelect={onCopy}>
            复制
          </MenuItem>
          <MenuItem icon={<ShieldIcon />} onSelect={onReport}>
            举报
          </MenuItem>
        </Menu>
      )}
    </div>
  );
}
