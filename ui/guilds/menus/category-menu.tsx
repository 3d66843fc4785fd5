/*
 * Offers editing and deleting for one category. Neither item sends a request: both hand the
 * category to the shared `dialogs`, and the dialog that opens there does the rest.
 */
import { Menu, MenuItem, type MenuProps } from '../../kit/layers/menu.tsx';
import type { SidebarCategory } from '../channel-tree.ts';
import type { SidebarDialogs } from './use-sidebar-dialogs.ts';

interface CategoryMenuProps extends Pick<MenuProps, 'anchor' | 'onClose'> {
  /**
   * Goes along with both kinds; the server menu opens the same `category-form` without a category
   * to create one.
   */
  category: SidebarCategory;
  dialogs: SidebarDialogs;
}

/** The context menu of a category, for members who can manage channels. */
export function CategoryMenu({ category, dialogs, ...menu }: CategoryMenuProps) {
  return (
    <Menu modal aria-label="分组菜单" gap={0} width={168} slide={104} {...menu}>
      <MenuItem onSelect={() => dialogs.open({ kind: 'category-form', category })}>编辑分组</MenuItem>
      <MenuItem
        danger
        disabled={dialogs.isPending('delete-category')}
        onSelect={() => dialogs.open({ kind: 'delete-category', category })}
      >
        删除分组
      </MenuItem>
    </Menu>
  );
}
