/*
 * Describes the server menu as data: a table of item groups in display order, and a function that
 * reduces it to what the user's rights allow. The menu component draws the result and uses each
 * `key` to find the action, so labels, order and required rights are decided here and behaviour is
 * not.
 */
import type { ComponentType } from 'react';
import {
  BellIcon,
  EditIcon,
  ExitIcon,
  FolderIcon,
  GearIcon,
  PlusCircleIcon,
  UserPlusIcon,
} from '../../kit/display/icons.ts';
import type { SidebarRights } from '../sidebar/sidebar-rights.ts';

/**
 * A new key also needs a handler in the `actions` of `SidebarMenus`, or type checking fails.
 */
export type ServerMenuKey =
  | 'invite'
  | 'settings'
  | 'create-category'
  | 'create-channel'
  | 'notifications'
  | 'edit-profile'
  | 'hide-dnd'
  | 'leave-server';

interface ServerMenuItem {
  key: ServerMenuKey;
  label: string;
  icon?: ComponentType;
  /**
   * The right without which the item is hidden; items without `needs` are shown to everyone.
   */
  needs?: keyof SidebarRights;
}

/**
 * A user with none of the rights in the second group loses that group as a whole, and with it one
 * separator line.
 */
const SERVER_MENU_ITEMS: ServerMenuItem[][] = [
  [{ key: 'invite', label: '邀请好友', icon: UserPlusIcon }],
  [
    { key: 'settings', label: '服务器设置', icon: GearIcon, needs: 'manageGuild' },
    { key: 'create-category', label: '创建分组', icon: FolderIcon, needs: 'manageChannels' },
    { key: 'create-channel', label: '创建频道', icon: PlusCircleIcon, needs: 'createChannels' },
  ],
  [
    { key: 'notifications', label: '通知设置', icon: BellIcon },
    { key: 'edit-profile', label: '修改服务器昵称', icon: EditIcon },
    { key: 'hide-dnd', label: '隐藏免打扰频道' },
  ],
  [{ key: 'leave-server', label: '离开服务器', icon: ExitIcon, needs: 'leave' }],
];

/** The groups of items that the user may use, without the empty ones. */
export const serverMenuGroups = (rights: SidebarRights): ServerMenuItem[][] =>
  SERVER_MENU_ITEMS.map((group) => group.filter(({ needs }) => !needs || rights[needs])).filter(
    (group) => group.length > 0,
  );
