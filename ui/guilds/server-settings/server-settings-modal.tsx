/*
 * Shows a server's settings as tabs, where each entry of the tab table names the permission that
 * unlocks it. The caller's permissions filter that table on every render, and the tab shown
 * follows from the result and the remembered choice. Losing a right therefore moves the user to
 * another tab or, with none left, asks the parent to close the modal. Dissolving the server runs
 * beside the tabs: a confirmation, the request with a toast, closing, then the parent's own
 * follow-up.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Row } from '../../kit/controls/row.tsx';
import { BanIcon, HashIcon, InfoIcon, ShieldIcon, TrashIcon, UsersIcon } from '../../kit/display/icons.ts';
import { ConfirmDialog } from '../../kit/layers/confirm-dialog.tsx';
import { SettingsFrame } from '../../kit/layers/settings-frame.tsx';
import { answerOf } from '../../service/client.ts';
import { hasPermission, Permissions } from '../../service/guild/guild-permissions.ts';
import { guildQuery, recheckGuild } from '../../service/guild/guild-queries.ts';
import { deleteApiGuildsById } from '../../service/operations/guilds.ts';
import { withToast } from '../../service/window/with-toast.ts';
import { ServerBasicInfoTab } from './basic/server-basic-info-tab.tsx';
import { BlacklistTab } from './blacklist/blacklist-tab.tsx';
import { ChannelManagementTab } from './channels/channel-management-tab.tsx';
import { MemberManagementTab } from './members/member-management-tab.tsx';
import { RoleSettingsTab } from './roles/role-settings-tab.tsx';
import { Naming } from './tab-page.tsx';

/**
 * The order is that of the menu and also decides the fallback: the first permitted entry opens
 * when the remembered one isn't permitted.
 */
const SERVER_SETTINGS_TABS = [
  { key: 'basic', label: '基本信息', Icon: InfoIcon, perm: Permissions.MANAGE_GUILD },
  { key: 'channels', label: '频道管理', Icon: HashIcon, perm: Permissions.MANAGE_CHANNELS },
  { key: 'roles', label: '角色权限', Icon: ShieldIcon, perm: Permissions.MANAGE_ROLES },
  { key: 'members', label: '服务器成员', Icon: UsersIcon, perm: Permissions.MANAGE_GUILD },
  { key: 'blacklist', label: '服务器黑名单', Icon: BanIcon, perm: Permissions.MANAGE_GUILD },
] as const;

interface ServerSettingsModalProps {
  open: boolean;
  onClose: () => void;
  guildId: string;
  isOwner: boolean;
  myPermissions?: number;
  /** The guild was dissolved. */
  onDeleted: () => unknown;
  onChannelDeleted: (...ids: string[]) => unknown;
}

export function ServerSettingsModal({
  open,
  onClose,
  guildId,
  isOwner,
  myPermissions,
  onDeleted,
  onChannelDeleted,
}: ServerSettingsModalProps) {
  const may = (permission: number) => hasPermission(myPermissions, permission);
  const allowed = SERVER_SETTINGS_TABS.filter(({ perm }) => may(perm));
  const [remembered, remember] = useState('basic');
  const tab = (allowed.find(({ key }) => key === remembered) ?? allowed[0])?.key;
  // Setting state during render makes React render again at once, and the comparison ends the
  // loop. With just MANAGE_ROLES, 'basic' isn't in `allowed`, so `tab` is 'roles' and gets
  // remembered; the next pass finds them equal. If the lost right returns later, the user stays on
  // 'roles'.
  if (open && tab && tab !== remembered) remember(tab);
  // Closing changes the parent's state, which must not happen while this component renders, so it
  // waits for an effect.
  useEffect(() => {
    if (open && !tab) onClose();
  }, [open, tab, onClose]);

  const { data: guild } = useQuery({ ...guildQuery(guildId), enabled: open });
  const [askingDelete, setAskingDelete] = useState(false);
  const [deleteGuild, deleting] = useBusy(async () => {
    const texts = { done: '服务器已解散', failed: '删除服务器失败，请稍后重试' };
    // A falsy result counts as failure: the confirmation stays open for another try, and the guild
    // is rechecked because the local idea of it may be outdated.
    if (!(await withToast(texts, () => answerOf(deleteApiGuildsById({ path: { id: guildId } })))))
      return void recheckGuild(guildId);
    setAskingDelete(false);
    onClose();
    // By now the server is gone, so an error in the parent's follow-up is logged and doesn't turn
    // the finished deletion into a failed one.
    try {
      await onDeleted();
    } catch (error) {
      console.error('[ServerSettingsModal] 删除成功后的页面收尾失败:', error);
    }
  });

  const canBan = may(Permissions.BAN_MEMBERS);
  const nav = (
    <>
      {allowed.map(({ key, label, Icon }) => (
        <Row key={key} icon={<Icon />} on={key === tab} onClick={() => remember(key)}>
          {label}
        </Row>
      ))}
      {isOwner && (
        <>
          <hr className="mx-2.5 my-2 border-line" />
          <Row
            icon={<TrashIcon />}
            onClick={() => setAskingDelete(true)}
            className="text-danger-text not-aria-[current]:enabled:hover:text-danger-text"
          >
            删除服务器
          </Row>
        </>
      )}
    </>
  );

  // With no permitted tab the frame is already closed in this render, before the effect has told
  // the parent. The confirmation ignores attempts to close it while `deleting` is true.
  return (
    <SettingsFrame open={open && tab !== undefined} onClose={onClose} title="服务器设置" nav={nav} tab={tab ?? ''}>
      {tab === 'basic' && guild && <ServerBasicInfoTab guild={guild} />}
      {tab === 'channels' && <ChannelManagementTab guildId={guildId} onChannelDeleted={onChannelDeleted} />}
      {tab === 'roles' && <RoleSettingsTab guildId={guildId} />}
      {tab === 'members' && (
        <MemberManagementTab
          guildId={guildId}
          ownerId={guild?.owner_id}
          guildLevel={guild?.guild_level}
          rights={{
            isOwner,
            canBan,
            canKick: may(Permissions.KICK_MEMBERS),
            canManageRoles: may(Permissions.MANAGE_ROLES),
          }}
        />
      )}
      {tab === 'blacklist' && <BlacklistTab guildId={guildId} canBan={canBan} />}
      <ConfirmDialog
        open={askingDelete}
        onClose={() => deleting || setAskingDelete(false)}
        onConfirm={deleteGuild}
        title="删除服务器"
        content={<Naming before="你确定要删除" name={guild?.name} after="服务器，该操作无法撤销。" />}
        confirmText={deleting ? '删除中...' : '删除服务器'}
      />
    </SettingsFrame>
  );
}
