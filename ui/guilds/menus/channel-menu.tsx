/*
 * Draws a channel's context menu from props alone and keeps no state. Muting, folding and inviting
 * go back to the parent through callbacks, while the management items open a dialog through
 * `dialogs` with the channel attached. The channel's type and `canManage` decide which items
 * appear.
 */
import { Menu, MenuItem, MenuLine, type MenuProps } from '../../kit/layers/menu.tsx';
import { ChannelKind } from '../../service/guild/guild.ts';
import type { SidebarChannel } from '../channel-tree.ts';
import type { SidebarDialogs } from './use-sidebar-dialogs.ts';

interface ChannelMenuProps extends Pick<MenuProps, 'anchor' | 'onClose'> {
  channel: SidebarChannel;
  /**
   * The switch has `keepOpen`, so the parent has to pass a new value after `onToggleMuted` for it
   * to follow.
   */
  muted: boolean;
  /** Whether the member list of a voice channel is collapsed. */
  folded: boolean;
  /**
   * If false, the whole management group is left out, together with its separator line.
   */
  canManage: boolean;
  /**
   * Pending requests are tracked per dialog kind, so cloning one channel disables the clone item
   * for the others too.
   */
  dialogs: SidebarDialogs;
  onToggleMuted: () => void;
  onToggleFolded: () => void;
  onInvite: () => void;
}

/** The right-click menu of a channel. */
export function ChannelMenu({ anchor, onClose, channel, muted, folded, canManage, dialogs, ...on }: ChannelMenuProps) {
  return (
    <Menu modal aria-label="频道菜单" anchor={anchor} onClose={onClose} gap={0} width={188} slide={380}>
      <MenuItem keepOpen mark="switch" checked={muted} onSelect={on.onToggleMuted}>
        频道免打扰
      </MenuItem>
      <MenuLine />
      <MenuItem onSelect={on.onInvite}>邀请</MenuItem>
      <MenuItem>关注该频道</MenuItem>
      {channel.type === ChannelKind.voice && (
        <MenuItem onSelect={on.onToggleFolded}>{folded ? '展开当前频道' : '收起当前频道'}</MenuItem>
      )}
      {canManage && (
        <>
          <MenuLine />
          <MenuItem onSelect={() => dialogs.open({ kind: 'edit-channel', channel })}>编辑频道</MenuItem>
          <MenuItem
            disabled={dialogs.isPending('clone-channel')}
            onSelect={() => dialogs.open({ kind: 'clone-channel', channel })}
          >
            克隆频道
          </MenuItem>
          <MenuItem onSelect={() => dialogs.open({ kind: 'lock-channel', channel })}>频道加密</MenuItem>
          <MenuItem danger onSelect={() => dialogs.open({ kind: 'delete-channel', channel })}>
            删除频道
          </MenuItem>
        </>
      )}
    </Menu>
  );
}
