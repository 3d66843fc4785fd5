import { CopyIcon, ReplyIcon, ShieldIcon, TrashIcon } from '../../kit/display/icons.ts';
import { Menu, MenuItem } from '../../kit/layers/menu.tsx';
import { MESSAGE_MENU } from './message-toolbar.tsx';

interface MessageContextMenuProps {
  /** The menu's top left corner, from `getMessageContextMenuPosition`. */
  x: number;
  y: number;
  onClose: () => void;
  onReply: () => void;
  onCopy: () => void;
  onReport: () => void;
  /** Pass only if the user may delete the message. */
  onDelete?: () => void;
}

/** The right-click menu of a message. */
export function MessageContextMenu({ x, y, onClose, onReply, onCopy, onReport, onDelete }: MessageContextMenuProps) {
  return (
    <Menu anchor={{ x, y }} gap={0} onClose={onClose} className={MESSAGE_MENU}>
      <MenuItem icon={<ReplyIcon />} onSelect={onReply}>
        回复
      </MenuItem>
      <MenuItem icon={<CopyIcon />} onSelect={onCopy}>
        复制消息
      </MenuItem>
      <MenuItem icon={<ShieldIcon />} onSelect={onReport}>
        举报
      </MenuItem>
      {onDelete && (
        <MenuItem icon={<TrashIcon />} danger onSelect={onDelete}>
          删除消息
        </MenuItem>
      )}
    </Menu>
  );
}
