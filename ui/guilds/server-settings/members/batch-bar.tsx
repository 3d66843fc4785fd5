/*
 * A toolbar that applies role changes, kicks and bans to all selected members at once. The rights
 * decide which buttons exist, the selection and `resting` whether they can be pressed, and the
 * work itself is left to `actions`.
 */
import { Button } from '../../../kit/controls/button.tsx';
import type { MemberActions } from './member-actions.ts';
import type { MemberRights, MemberRowData, RoleOption } from './member-rows.ts';
import { RolePickerMenu } from './role-picker-menu.tsx';

interface BatchBarProps {
  selected: MemberRowData[];
  assignable: RoleOption[];
  rights: MemberRights;
  actions: MemberActions;
  /**
   * Set by the tab while the list failed to load or a selected member is being changed or may be
   * outdated.
   */
  resting: boolean;
}

export function BatchBar({ selected, assignable, rights, actions, resting }: BatchBarProps) {
  const { canManageRoles, canKick, canBan } = rights;
  // `canBan` alone shows nothing: banning kicks the member first, so that button requires both
  // rights.
  if (!canManageRoles && !canKick) return null;
  // Shared by all buttons, so none can act on an empty selection. `as const` keeps the size a
  // literal type instead of a plain string.
  const button = { size: 's', disabled: resting || selected.length === 0 } as const;
  // Giving and taking a role have the same signature, so one type covers both.
  const picker = (label: string, act: MemberActions['giveRoleToAll']) => (
    <RolePickerMenu
      roles={assignable}
      onSelect={(role) => act(selected, role)}
      trigger={(toggle) => (
        <Button {...button} onClick={toggle}>
          {label}
        </Button>
      )}
    />
  );
  return (
    <div role="toolbar" aria-label="批量操作" className="flex items-center gap-2 border-l border-line pl-3">
      {canManageRoles && picker('添加角色', actions.giveRoleToAll)}
      {canManageRoles && picker('删除角色', actions.takeRoleFromAll)}
      {canKick && (
        <Button {...button} look="ghost-danger" onClick={() => actions.kickAll(selected)}>
          踢出成员
        </Button>
      )}
      {canKick && canBan && (
        <Button {...button} look="ghost-danger" onClick={() => actions.banAll(selected)}>
          加入黑名单
        </Button>
      )}
    </div>
  );
}
