import { useState } from 'react';
import { Checkbox } from '../../../kit/controls/checkbox.tsx';
import { IconButton } from '../../../kit/controls/icon-button.tsx';
import {
  ChevronLeftIcon,
  ChevronRightIcon,
  CrownIcon,
  MinusIcon,
  MoreIcon,
  PlusIcon,
} from '../../../kit/display/icons.ts';
import { Tag } from '../../../kit/display/tag.tsx';
import { Menu, MenuItem, MenuLine } from '../../../kit/layers/menu.tsx';
import { usePopup } from '../../../kit/layers/popup.ts';
import { textOf } from '../../../kit/record.ts';
import { Person } from '../person.tsx';
import { ADMIN_ROLE } from '../roles/role-editor.ts';
import type { MemberActions } from './member-actions.ts';
import { isAssignable, type MemberRights, type MemberRowData, type RoleOption } from './member-rows.ts';
import { RolePickerMenu } from './role-picker-menu.tsx';

export const MEMBER_COLUMNS = 'grid grid-cols-[280px_minmax(0,1fr)_auto] items-center gap-4';

export type MemberQuestion = 'kick' | 'ban' | 'transfer';

interface MemberRowProps {
  member: MemberRowData;
  assignable: RoleOption[];
  rights: MemberRights;
  actions: MemberActions;
  /** Disables the row while its roles may be stale: a change made now would undo the previous one. */
  resting: boolean;
  /** Undefined outside batch mode. */
  selected?: boolean;
  onToggle: () => void;
  onAsk: (question: MemberQuestion) => void;
}

function MenuPages({ member, rights, actions, resting, onAsk }: MemberRowProps) {
  const [managing, setManaging] = useState(false);
  const { canKick, canBan, isOwner } = rights;
  if (managing) {
    return (
      <>
        <MenuItem keepOpen icon={<ChevronLeftIcon />} onSelect={() => setManaging(false)}>
          服务器成员管理
        </MenuItem>
        <MenuLine />
        {canKick && (
          <MenuItem danger onSelect={() => onAsk('kick')}>
            踢出服务器
          </MenuItem>
        )}
        {canKick && canBan && (
          <MenuItem danger onSelect={() => onAsk('ban')}>
            踢出并加入黑名单
          </MenuItem>
        )}
        {isOwner && (
          <MenuItem danger onSelect={() => onAsk('transfer')}>
            服务器主转让
          </MenuItem>
        )}
      </>
    );
  }
  return (
    <>
      <MenuItem checked={Boolean(member.user.muted)} disabled={resting} onSelect={() => actions.mute(member)}>
        麦克风静音
      </MenuItem>
      <MenuItem checked={Boolean(member.user.deafened)} disabled={resting} onSelect={() => actions.deafen(member)}>
        耳机静音
      </MenuItem>
      {(canKick || isOwner) && (
        <MenuItem keepOpen end={<ChevronRightIcon className="size-4" />} onSelect={() => setManaging(true)}>
          服务器成员管理
        </MenuItem>
      )}
    </>
  );
}

export function MemberRow(row: MemberRowProps) {
  const { member, assignable, rights, actions, resting, selected, onToggle } = row;
  const menu = usePopup();
  const name = textOf(member.user.nickname);
  const removable = member.roles.filter(isAssignable);
  const roleButton = { tip: false, size: 's', look: 'filled', round: true, disabled: resting } as const;
  return (
    <div className={`${MEMBER_COLUMNS} rounded-s pr-2 hover:bg-hover/40`}>
      <div className="flex min-w-0 items-center">
        {selected !== undefined && (
          <span className="ml-3 flex w-6 shrink-0">
            {!member.isOwner && <Checkbox size="l" label={name} checked={selected} onChange={onToggle} />}
          </span>
        )}
        <Person user={member.user} badge={member.isOwner && <Tag tone="warning">服主</Tag>} />
      </div>
      <div className="flex flex-wrap items-center gap-1.5 py-2">
        {member.roles.map(({ value, label, color }) => (
          <span
            key={value}
            style={{ color, backgroundColor: `${color}33` }}
            className="flex h-6 max-w-40 items-center gap-1 rounded-full px-2.5 text-hint"
          >
            {label === ADMIN_ROLE && <CrownIcon className="size-3.5" />}
            <span className="truncate">{label}</span>
          </span>
        ))}
        {rights.canManageRoles && !member.isOwner && (
          <>
            <RolePickerMenu
              roles={assignable.filter(({ value }) => !member.roleIds.includes(value))}
              onSelect={(role) => actions.giveRole(member, role)}
              trigger={(toggle) => (
                <IconButton {...roleButton} title="添加角色" label={`为 ${name} 添加角色`} onClick={toggle}>
                  <PlusIcon />
                </IconButton>
              )}
            />
            {removable.length > 0 && (
              <RolePickerMenu
                roles={removable}
                onSelect={(role) => actions.takeRole(member, role)}
                trigger={(toggle) => (
                  <IconButton {...roleButton} title="移除角色" label={`移除 ${name} 的角色`} onClick={toggle}>
                    <MinusIcon />
                  </IconButton>
                )}
              />
            )}
          </>
        )}
      </div>
      <IconButton label={`管理 ${name}`} tip={false} onClick={menu.toggle}>
        <MoreIcon />
      </IconButton>
      {menu.anchor && (
        <Menu anchor={menu.anchor} onClose={menu.close} align="end" width={200}>
          <MenuPages {...row} />
        </Menu>
      )}
    </div>
  );
}
