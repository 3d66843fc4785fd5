/*
 * Draws the groups that `serverMenuGroups` leaves for the user's rights, with a line between
 * neighbours. The key of a selected item picks its handler from `actions`, so this component needs
 * no state and knows nothing about dialogs.
 */
import { Fragment } from 'react';
import { Menu, MenuItem, MenuLine, type MenuProps } from '../../kit/layers/menu.tsx';
import type { SidebarRights } from '../sidebar/sidebar-rights.ts';
import { type ServerMenuKey, serverMenuGroups } from './server-menu-items.ts';

interface ServerMenuProps extends Pick<MenuProps, 'anchor' | 'onClose'> {
  rights: SidebarRights;
  /**
   * Shown as the check mark of `hide-dnd`, the one item with `keepOpen`.
   */
  hideMuted: boolean;
  /**
   * The type demands a handler for each key, including the items that `rights` hides.
   */
  actions: Record<ServerMenuKey, () => void>;
}

/** The drop-down menu of the button beside the guild's name. */
export function ServerMenu({ rights, hideMuted, actions, ...menu }: ServerMenuProps) {
  // Empty groups are already gone, so `index > 0` is enough to prevent a leading or doubled line.
  return (
    <Menu modal aria-label="服务器菜单" align="end" width={232} {...menu}>
      {serverMenuGroups(rights).map((group, index) => (
        <Fragment key={group[0]?.key}>
          {index > 0 && <MenuLine />}
          {group.map(({ key, label, icon: Icon }) => (
            <MenuItem
              key={key}
              icon={Icon && <Icon />}
              danger={key === 'leave-server'}
              onSelect={actions[key]}
              {...(key === 'hide-dnd' && { mark: 'box', checked: hideMuted, keepOpen: true })}
            >
              {label}
            </MenuItem>
          ))}
        </Fragment>
      ))}
    </Menu>
  );
}
