/*
 * Draws the part of the guild form that decides who can find and join the guild. It keeps no
 * state: values are read from the form, and each control passes just the fields it changes to
 * edit, which the parent merges. The access mode governs the number switch, and being a
 * university's guild locks the access mode.
 */
import { Button } from '../../../kit/controls/button.tsx';
import { Chips } from '../../../kit/controls/chips.tsx';
import { SettingRow } from '../../../kit/controls/setting-row.tsx';
import { Switch } from '../../../kit/controls/switch.tsx';
import { copyText } from '../../../service/window/copy-text.ts';
import type { ServerBasicForm } from './server-basic-form.ts';

/**
 * The literal types from "as const" let a picked value fit the form's accessMode; plain strings
 * would not.
 */
const ACCESS_MODES = [
  { value: 'public', label: '公开' },
  { value: 'private', label: '隐藏' },
] as const;

interface AccessSettingsProps {
  form: ServerBasicForm;
  /**
   * Takes only the changed fields; those left out keep their current values.
   */
  edit: (changes: Partial<ServerBasicForm>) => void;
  /**
   * May be empty: a dash is then shown and the copy button is left out.
   */
  sid: string;
  isUniversity: boolean;
}

/** The guild's visibility and join settings. */
export function AccessSettings({ form, edit, sid, isUniversity }: AccessSettingsProps) {
  // Locks the number switch. Choosing private also sets sidEnabled to false in the same edit, so
  // going from public to private and back leaves the number off until it is switched on again.
  const hidden = form.accessMode === 'private';
  // The mode chips are locked through a disabled fieldset, which turns off the form controls
  // inside it.
  return (
    <div className="mt-6 divide-y divide-line border-t border-line">
      <div>
        <SettingRow
          title="服务器数字ID"
          description={
            hidden
              ? '当前服务器为隐藏状态，数字ID不可用于搜索；切换为公开后可重新开启'
              : '开启后，用户可通过服务器唯一数字ID搜索并加入服务器'
          }
        >
          <Switch
            label="服务器数字ID"
            checked={form.sidEnabled}
            disabled={hidden}
            onChange={(sidEnabled) => edit({ sidEnabled })}
          />
        </SettingRow>
        {form.sidEnabled && (
          <div className="mb-4 flex h-10 w-72 items-center justify-between rounded-s bg-window pr-1.5 pl-3">
            <span className="tabular-nums select-text">{sid || '—'}</span>
            {sid && (
              <Button size="s" onClick={() => copyText(sid, '服务器数字ID已复制')}>
                复制
              </Button>
            )}
          </div>
        )}
      </div>
      {isUniversity && (
        <SettingRow
          title="外校学生访问"
          description={
            form.allowExternalStudents
              ? '已认证的外校学生可以加入；本校学生始终可以加入'
              : '新的外校学生无法加入；本校学生和已有外校成员不受影响'
          }
        >
          <Switch
            label="允许外校学生加入"
            checked={form.allowExternalStudents}
            onChange={(allowExternalStudents) => edit({ allowExternalStudents })}
          />
        </SettingRow>
      )}
      <SettingRow
        title="服务器状态"
        description={
          <>
            {hidden
              ? '隐藏服务器不会公开展示，非成员只能通过有效邀请加入；已有成员不受影响'
              : '公开服务器会出现在发现和搜索结果中，任何用户都可以访问并加入'}
            {isUniversity && <p className="text-warning">高校社区的公开状态由高校认证规则管理</p>}
          </>
        }
      >
        <fieldset disabled={isUniversity} className="shrink-0 disabled:pointer-events-none disabled:opacity-45">
          <Chips
            label="服务器状态"
            chips={ACCESS_MODES}
            value={form.accessMode}
            onChange={(accessMode) => edit({ accessMode, ...(accessMode === 'private' && { sidEnabled: false }) })}
          />
        </fieldset>
      </SettingRow>
    </div>
  );
}
