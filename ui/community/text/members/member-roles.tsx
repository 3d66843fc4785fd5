/*
 * Shows a member's roles as chips and lets a permitted viewer add one from a menu. The component
 * only reports the chosen role's id; the request and the busy state belong to its parent, which
 * passes the updated roles back in.
 */
import { IconButton } from '../../../kit/controls/icon-button.tsx';
import { PlusIcon } from '../../../kit/display/icons.ts';
import { Picture } from '../../../kit/display/picture.tsx';
import { Menu, MenuItem } from '../../../kit/layers/menu.tsx';
import { usePopup } from '../../../kit/layers/popup.ts';
import { ProfileSection } from '../../../messaging/people/profile.tsx';
import type { GuildRole, MemberRole } from '../../../service/guild/guild.ts';
import { CROWN } from './member-badges.tsx';
import { roleDotColor } from './member-card.ts';

export type AssignableRole = Pick<GuildRole, 'id' | 'name' | 'color'>;

/**
 * An absent list and an empty one differ: without a list there is no add button, while an empty
 * list keeps the button and opens a menu with one disabled entry.
 */
export interface RoleAssignment {
  /** Undefined if the viewer may not assign roles. */
  assignableRoles?: AssignableRole[];
  /**
   * Makes the add button busy while an assignment runs.
   */
  assigning: boolean;
  /**
   * Gets only the role id, so the caller must already know which member the card shows.
   */
  onAssignRole: (roleId: string) => void;
}

/** The roles on a member's card, and the picker that adds one. */
export function MemberRoles({
  roles,
  assignableRoles,
  assigning,
  onAssignRole,
}: RoleAssignment & { roles: MemberRole[] }) {
  // The menu needs both the popup's anchor and the list of roles, so it disappears if the viewer
  // loses the right while it is open. A chip's dot falls back to grey unless the color is a
  // six-digit hex value, whereas the menu uses the color as given. The crown in the menu depends
  // on the role's exact name.
  const picker = usePopup();
  return (
    <ProfileSection title={`拥有本服务器角色（${roles.length}个）`}>
      <div className="flex flex-wrap gap-1.5">
        {assignableRoles && (
          <IconButton
            label="添加角色"
            tip="top"
            size="s"
            look="filled"
            aria-haspopup="menu"
            busy={assigning}
            onClick={picker.toggle}
          >
            <PlusIcon />
          </IconButton>
        )}
        {roles.map(({ role_id, name, color }) => (
          <span
            key={role_id}
            title={name}
            className="flex h-6 max-w-full items-center gap-1.5 rounded-s bg-page px-2 text-hint"
          >
            <span style={{ backgroundColor: roleDotColor(color) }} className="size-2 shrink-0 rounded-full" />
            <span className="truncate">{name}</span>
          </span>
        ))}
      </div>
      {picker.anchor && assignableRoles && (
        <Menu
          modal
          aria-label="可分配角色"
          anchor={picker.anchor}
          side="left"
          width={188}
          onClose={picker.close}
          className="max-h-80"
        >
          {assignableRoles.map(({ id, name, color }) => (
            <MenuItem key={id} onSelect={() => onAssignRole(id)}>
              <span className="flex items-center gap-1.5">
                <span style={{ color }} className="truncate">
                  {name}
                </span>
                {name === '管理员' && <Picture src={CROWN} className="size-4 shrink-0" />}
              </span>
            </MenuItem>
          ))}
          {assignableRoles.length === 0 && <MenuItem disabled>暂无可分配角色</MenuItem>}
        </Menu>
      )}
    </ProfileSection>
  );
}
