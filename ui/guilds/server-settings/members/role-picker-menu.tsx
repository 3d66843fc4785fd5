import type { MouseEvent, ReactNode } from 'react';
import { Menu, MenuItem } from '../../../kit/layers/menu.tsx';
import { usePopup } from '../../../kit/layers/popup.ts';
import type { RoleOption } from './member-rows.ts';

interface RolePickerMenuProps {
  roles: RoleOption[];
  /** When used as a filter: the selected role's id. */
  active?: string;
  onSelect: (role: RoleOption) => void;
  trigger: (toggle: (event: MouseEvent) => void) => ReactNode;
}

export function RolePickerMenu({ roles, active, onSelect, trigger }: RolePickerMenuProps) {
  const menu = usePopup();
  return (
    <>
      {trigger(menu.toggle)}
      {menu.anchor && (
        <Menu anchor={menu.anchor} onClose={menu.close} align="start" width={200} className="max-h-80">
          {roles.map((role) => (
            <MenuItem
              key={role.value}
              mark="radio"
              checked={active === undefined ? undefined : role.value === active}
              onSelect={() => onSelect(role)}
            >
              <span style={{ color: role.color }}>{role.label}</span>
            </MenuItem>
          ))}
          {roles.length === 0 && <MenuItem disabled>暂无可选角色</MenuItem>}
        </Menu>
      )}
    </>
  );
}
