import type { ReactNode } from 'react';
import { SettingRow } from '../../../kit/controls/setting-row.tsx';
import { Switch } from '../../../kit/controls/switch.tsx';
import {
  hasPermission,
  PERMISSION_DEFINITIONS,
  Permissions,
  withPermission,
} from '../../../service/guild/guild-permissions.ts';
import type { Role, RoleChanges } from './role-editor.ts';

const ROLE_PERMISSION_GROUPS = Object.entries({ general: '通用权限', text: '文字频道权限', voice: '语音频道权限' }).map(
  ([key, label]) => ({
    key,
    label,
    perms: PERMISSION_DEFINITIONS.filter(({ group }) => group === key),
  }),
);

function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="mb-5">
      <h5 className="text-hint font-medium text-faint">{title}</h5>
      <div className="divide-y divide-line">{children}</div>
    </section>
  );
}

export function RolePermissions({ role, onChange }: { role: Role; onChange: (changes: RoleChanges) => void }) {
  const hoist = '在成员列表中单独显示';
  return (
    <div className="flex min-w-0 grow flex-col">
      <h4 className="mb-3 flex h-10 shrink-0 items-center gap-2 text-lead font-semibold">
        <span className="truncate">{role.name}</span>
        <span className="size-2.5 shrink-0 rounded-full" style={{ background: role.color || '#e8e8e8' }} />
      </h4>
      <div className="-mr-4 min-h-0 overflow-y-scroll pr-2 pb-20">
        <Section title="显示设置">
          <SettingRow title={hoist} description="开启后，拥有该角色的成员会在成员列表中按此角色分组显示。">
            <Switch label={hoist} checked={role.hoist} onChange={(on) => onChange({ hoist: on })} />
          </SettingRow>
        </Section>
        {ROLE_PERMISSION_GROUPS.map(({ key, label, perms }) => (
          <Section key={key} title={label}>
            {perms.map(({ name, label: title, description }) => (
              <SettingRow key={name} title={title} description={description}>
                <Switch
                  label={title}
                  checked={hasPermission(role.permissions, Permissions[name])}
                  onChange={(on) => onChange({ permissions: withPermission(role.permissions, Permissions[name], on) })}
                />
              </SettingRow>
            ))}
          </Section>
        ))}
      </div>
    </div>
  );
}
