/*
 * Turns the one open dialog in `dialogs.shown` into the matching modal and sends its request once
 * the user confirms. All dialogs are rendered side by side, and `open` compares each one's kind
 * with the shown one. Confirmed changes made here go through the local `submit`, which adds a
 * guild recheck on failure and leaves pending state, toasts and closing to `dialogs.submit`. The
 * settings, notification, nickname and category form modals get no request from here and report
 * back through callbacks at most.
 */
import { ConfirmDialog } from '../../kit/layers/confirm-dialog.tsx';
import { onDemand } from '../../kit/on-demand.tsx';
import { answerOf } from '../../service/client.ts';
import { recheckGuild } from '../../service/guild/guild-queries.ts';
import {
  deleteApiGuildsByIdCategoriesByCid,
  deleteApiGuildsByIdChannelsByCid,
  postApiGuildsByIdLeave,
  putApiGuildsByIdChannelsByCid,
} from '../../service/operations/guilds.ts';
import { RoomPasswordDialog } from '../../service/room/room-password-dialog.tsx';
import type { SidebarChannel } from '../channel-tree.ts';
import { cloneChannel, updateChannel } from '../dialogs/structure-requests.ts';
import type { Change, DialogKind, SidebarDialogs } from './use-sidebar-dialogs.ts';

/**
 * The dynamic `import()` lets a bundler split the modal's code from the sidebar's. The modules use
 * named exports, so the component has to be picked from the loaded module.
 */
const CategoryFormModal = onDemand(async () => (await import('../dialogs/category-form-modal.tsx')).CategoryFormModal);
const EditChannelModal = onDemand(async () => (await import('../dialogs/edit-channel-modal.tsx')).EditChannelModal);
const CloneChannelModal = onDemand(async () => (await import('../dialogs/clone-channel-modal.tsx')).CloneChannelModal);
const ServerNicknameModal = onDemand(
  async () => (await import('../dialogs/server-nickname-modal.tsx')).ServerNicknameModal,
);
const NotificationSettingsModal = onDemand(
  async () => (await import('../dialogs/notification-settings-modal.tsx')).NotificationSettingsModal,
);
const ServerSettingsModal = onDemand(
  async () => (await import('../server-settings/server-settings-modal.tsx')).ServerSettingsModal,
);

interface MenuDialogsProps {
  dialogs: SidebarDialogs;
  guildId: string;
  guildName?: string;
  isOwner: boolean;
  myPermissions?: number;
  currentUserId: string;
  /** Looks up a channel's current record, which saving permissions may have changed. */
  findChannel: (id: string) => SidebarChannel | undefined;
  /**
   * Runs after changes that leave the user in the guild, except for a channel's deletion, which
   * has its own callback.
   */
  onRefresh: () => void;
  /**
   * Takes several ids, though the confirmation here passes one. Its result is returned from
   * `after`, so `submit` waits for it.
   */
  onChannelDeleted: (...ids: string[]) => unknown;
  /**
   * Called both when the user has left and when the settings dialog reports the guild as deleted.
   */
  onLeaveGuild: () => unknown;
}

/** The dialogs opened from the sidebar's menus, each with the request that it sends on confirmation. */
export function MenuDialogs({ dialogs, guildId, guildName, onRefresh, onLeaveGuild, ...host }: MenuDialogsProps) {
  const { shown, close, isPending } = dialogs;
  // Wraps the request and passes the rest of the change on untouched.
  const submit = ({ request, ...change }: Change) => {
    const recheck = (failure: unknown) => {
      // Not awaited, so that the error message doesn't have to wait for the recheck.
      void recheckGuild(guildId);
      // Without rethrowing, the promise would resolve, and `dialogs.submit` would treat the
      // failure as a success and close the dialog.
      throw failure;
    };
    return dialogs.submit({ ...change, request: () => request().catch(recheck) });
  };
  // The empty object lets this destructuring work while no dialog is open.
  const { category } = shown ?? {};
  // The dialog holds the record from the time it was opened, so the current one is preferred. The
  // old record remains the fallback if the lookup finds nothing.
  const channel = shown?.channel && (host.findChannel(shown.channel.id) ?? shown.channel);
  // `cid` stands for a channel or a category, depending on the endpoint. A dialog for a category
  // has no channel, so its own id is used; the empty string applies only while the open dialog has
  // neither.
  const path = { id: guildId, cid: (channel ?? category)?.id ?? '' };
  // Props for a dialog that may be dismissed at any time, even during its request.
  const dialog = (kind: DialogKind) => ({ open: shown?.kind === kind, onClose: close });
  // Props for a deletion's confirmation, which stays open until its request has finished. On
  // success `submit` closes it directly, without `onClose`; on failure it stays open for another
  // try.
  const deletion = (kind: DialogKind) => ({
    open: shown?.kind === kind,
    onClose: () => isPending(kind) || close(),
    confirmText: '删除',
  });

  return (
    <>
      <ServerSettingsModal
        {...dialog('settings')}
        guildId={guildId}
        isOwner={host.isOwner}
        myPermissions={host.myPermissions}
        onDeleted={onLeaveGuild}
        onChannelDeleted={host.onChannelDeleted}
      />
      <NotificationSettingsModal {...dialog('notifications')} guildId={guildId} guildName={guildName} />
      <ServerNicknameModal {...dialog('nickname')} guildId={guildId} currentUserId={host.currentUserId} />
      <CategoryFormModal {...dialog('category-form')} guildId={guildId} category={category} onSuccess={onRefresh} />
      <EditChannelModal
        {...dialog('edit-channel')}
        guildId={guildId}
        channel={channel}
        isSubmitting={isPending('edit-channel')}
        onPermissionsSaved={onRefresh}
        onConfirm={({ name, topic, quality }) => {
          // Narrows the type as well: `channel` is undefined whenever the open dialog isn't about
          // a channel.
          if (!channel) return;
          // An empty quality has to become undefined, since `Number('')` would give 0. For
          // example, `'64'` becomes 64.
          const typed = { name: name.trim(), topic, audio_quality: quality ? Number(quality) : undefined };
          // The promise is dropped because the modal learns about progress from `isSubmitting`.
          void submit({
            request: () => updateChannel(guildId, channel, typed),
            done: '频道已更新',
            failed: '编辑频道失败，请稍后重试',
            after: onRefresh,
          });
        }}
      />
      <CloneChannelModal
        {...dialog('clone-channel')}
        channel={channel}
        isSubmitting={isPending('clone-channel')}
        onConfirm={({ name }) =>
          submit({
            // `path.cid` is the source channel's id here, as a channel takes precedence over a
            // category in `path`.
            request: () => cloneChannel(guildId, path.cid, name),
            done: `已克隆频道：${name}`,
            failed: '克隆频道失败，请稍后重试',
            after: onRefresh,
          })
        }
      />
      <RoomPasswordDialog
        {...dialog('lock-channel')}
        error={shown?.error}
        onClearError={() => dialogs.open({ kind: 'lock-channel', channel })}
        onConfirm={(password) =>
          submit({
            // There is no `done` text, so a success just closes the dialog and refreshes. A
            // failure is stored as `shown.error`; clearing it opens the same kind again without an
            // error, which also makes a new dialog object.
            request: () => answerOf(putApiGuildsByIdChannelsByCid({ path, body: { password } })),
            failed: '加密失败，请稍后再试',
            failsInDialog: true,
            after: onRefresh,
          })
        }
      />
      <ConfirmDialog
        {...deletion('delete-channel')}
        title="删除频道"
        content={`确定要删除「${channel?.name}」吗？删除后该频道将无法恢复。`}
        onConfirm={() =>
          submit({
            // The success text is built on confirmation, so it still has the name once the channel
            // is gone from the lists.
            request: () => answerOf(deleteApiGuildsByIdChannelsByCid({ path })),
            done: `已删除频道：${channel?.name}`,
            failed: '删除频道失败，请稍后重试',
            // Uses the id from the render in which the user confirmed, so a dialog opened later
            // can't change which channel is reported.
            after: () => host.onChannelDeleted(path.cid),
          })
        }
      />
      <ConfirmDialog
        {...deletion('delete-category')}
        title="删除分组"
        content={`确定要删除「${category?.name}」吗？分组下存在频道时无法删除。`}
        onConfirm={() =>
          submit({
            // This dialog is opened with a category alone, so `path.cid` is the category's id.
            request: () => answerOf(deleteApiGuildsByIdCategoriesByCid({ path })),
            done: `已删除分组：${category?.name}`,
            failed: '删除分组失败，请稍后重试',
            after: onRefresh,
          })
        }
      />
      <ConfirmDialog
        {...dialog('leave')}
        title="离开服务器"
        subtitle={guildName}
        content={`确定要离开「${guildName ?? '-'}」吗？离开后将无法再接收该服务器的消息。`}
        confirmText="离开"
        onConfirm={() =>
          submit({
            // The dialog may be closed while this runs; `onLeaveGuild` is still called on success,
            // as `after` doesn't depend on the dialog being open.
            request: () => answerOf(postApiGuildsByIdLeave({ path: { id: guildId } })),
            done: '已离开服务器',
            failed: '离开服务器失败，请稍后重试',
            after: onLeaveGuild,
          })
        }
      />
    </>
  );
}
