/*
 * Lets the user view and change the notification settings of one guild. What the dialog shows is
 * merged in each render from the defaults, the settings held by the query and the edits made so
 * far. Submitting is tied to the query's success, so defaults aren't offered for saving while the
 * real settings are unknown. A save sends the merged values, then puts the service's answer into
 * the query cache, publishes it and closes the dialog if it is still open.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Radio } from '../../kit/controls/radio.tsx';
import { SwitchRow } from '../../kit/controls/switch-row.tsx';
import { FormDialog } from '../../kit/layers/form-dialog.tsx';
import { resetOnOpen, useIsOpen } from '../../kit/layers/opening.tsx';
import {
  DEFAULT_GUILD_NOTIFICATION_SETTINGS,
  type GuildNotificationSettings,
  getGuildNotificationSettings,
  publishGuildNotificationSettings,
  updateGuildNotificationSettings,
} from '../../service/guild/guild-notifications.ts';
import { toast } from '../../service/window/toast-store.ts';
import { withToast } from '../../service/window/with-toast.ts';

interface NotificationSettingsModalProps {
  open: boolean;
  onClose: () => void;
  guildId: string;
  /**
   * The dialog says "服务器" instead when this is missing or empty.
   */
  guildName?: string;
}

/**
 * The order here is the order of the radio buttons. `as const` keeps each level a literal type,
 * which `edit` needs to accept it as a `notification_level`.
 */
const LEVELS = [
  { level: 'all', label: '所有消息' },
  { level: 'mentions', label: '仅@被提及' },
  { level: 'none', label: '无通知' },
] as const;

export const NotificationSettingsModal = resetOnOpen(
  ({ open, onClose, guildId, guildName }: NotificationSettingsModalProps) => {
    const cache = useQueryClient();
    // The query, the lookup of known settings and the write after a save all use this key. It
    // contains the guild, so the settings of two guilds never share an entry.
    const queryKey = ['guild-notification-settings', guildId];
    const stored = useQuery({
      queryKey,
      // Passes along the settings already cached for this guild, or undefined at the first load.
      queryFn: () => getGuildNotificationSettings(guildId, cache.getQueryData(queryKey)),
      enabled: open && guildId !== '',
      staleTime: 30_000,
      meta: { silent: true },
    });
    // Holds just the fields the user has touched. Settings that arrive after the first edit
    // therefore still show up in the untouched fields.
    const [edits, setEdits] = useState<Partial<GuildNotificationSettings>>({});
    const edit = (changed: typeof edits) => setEdits({ ...edits, ...changed });
    // Later spreads win. With `mention_everyone` stored as false and edited to true, the result is
    // true; a field that is neither edited nor stored takes its default.
    const { do_not_disturb, notification_level, mention_everyone, mention_all_roles } = {
      ...DEFAULT_GUILD_NOTIFICATION_SETTINGS,
      ...stored.data,
      ...edits,
    };
    const isOpen = useIsOpen(open);

    // When the update rejects, the steps after it are skipped: the cache keeps the old settings
    // and the dialog stays open with the edits.
    const [save, saving] = useBusy(async () => {
      await withToast({ failed: '保存通知设置失败' }, async () => {
        // All four values are sent, including those the user left alone.
        const saved = await updateGuildNotificationSettings(guildId, {
          do_not_disturb,
          notification_level,
          mention_everyone,
          mention_all_roles,
        });
        // The cache takes the service's answer rather than the edits, so a later opening starts
        // from what was really stored. It counts as fresh for the 30 seconds of `staleTime`.
        cache.setQueryData(queryKey, saved);
        publishGuildNotificationSettings(saved);
        toast('success', '通知设置已保存');
        // The user may have closed the dialog during the request. `open` itself would be the value
        // from the render in which the save began, hence the call.
        if (isOpen()) onClose();
      });
    });

    return (
      <FormDialog
        open={open}
        onClose={onClose}
        title="通知设置"
        submitText={saving ? '保存中...' : '保存'}
        canSubmit={stored.isSuccess}
        busy={saving}
        onSubmit={save}
      >
        {/* The fixed height avoids a layout shift when the settings load. */}
        <div role="status" className="-mt-2 -mb-3 flex h-7 items-center justify-between text-note text-muted">
          {stored.isLoading && '正在加载通知设置...'}
          {stored.isError && (
            <>
              <span className="text-danger-text">通知设置加载失败</span>
              <Button size="s" onClick={() => stored.refetch()}>
                重试
              </Button>
            </>
          )}
        </div>
        <div className="-my-3">
          <SwitchRow
            title={`将 ${guildName || '服务器'} 设为免打扰`}
            description="开启服务器免打扰会关闭除@提及之外，所有消息提示。"
            checked={do_not_disturb}
            onChange={(on) => edit({ do_not_disturb: on })}
          />
        </div>
        <div className="border-line border-y py-4">
          <fieldset className="grid gap-2.5">
            <legend className="mb-2.5 text-note text-muted">服务器通知设置</legend>
            {LEVELS.map(({ level, label }) => (
              <Radio
                key={level}
                name="notification-level"
                checked={level === notification_level}
                onSelect={() => edit({ notification_level: level })}
              >
                {label}
              </Radio>
            ))}
          </fieldset>
        </div>
        <div className="-my-3">
          <SwitchRow
            title="接收@所有人和@在线成员通知"
            checked={mention_everyone}
            onChange={(on) => edit({ mention_everyone: on })}
          />
          <SwitchRow
            title="接收所有角色的@被提及通知"
            checked={mention_all_roles}
            onChange={(on) => edit({ mention_all_roles: on })}
          />
        </div>
      </FormDialog>
    );
  },
);
