import { recordsOf } from '../../../kit/record.ts';
import { answerOf, getErrorMessage } from '../../../service/client.ts';
import type { GuildMember } from '../../../service/guild/guild.ts';
import { withMember } from '../../../service/guild/guild-members.ts';
import { guildMembersKey } from '../../../service/guild/guild-queries.ts';
import { whileChanging } from '../../../service/guild/member-changes.ts';
import { putApiGuildsByIdMembersByUidRoles } from '../../../service/operations/guilds.ts';
import { queryClient } from '../../../service/query-client.ts';
import { toast } from '../../../service/window/toast-store.ts';
import { roleIdsWith } from './panel-member.ts';
import { panelMembersQuery } from './use-panel-members.ts';

/** Adds a role to a member, who counts as changing until the guild's member lists show it. Never rejects. */
export const assignRole = (guildId: string, member: GuildMember, roleId: string): Promise<void> =>
  whileChanging(guildId, [member.user_id], () => assign(guildId, member, roleId));

async function assign(guildId: string, member: GuildMember, roleId: string): Promise<void> {
  const about = { guildId, userId: String(member.user_id), roleId };
  try {
    const path = { id: guildId, uid: member.user_id };
    await answerOf(putApiGuildsByIdMembersByUidRoles({ path, body: { role_ids: roleIdsWith(member, roleId) } }));
  } catch (err) {
    console.warn('[MembersPanel] 角色分配失败:', { ...about, err });
    toast('error', getErrorMessage(err, '角色分配失败'));
    return;
  }
  console.info('[MembersPanel] 角色分配成功:', about);
  toast('success', '角色分配成功');
  // Update the cache too: if the refetch fails, the next assignment would omit this role and so remove it.
  const roles = recordsOf(member.roles);
  if (!roles.some(({ role_id }) => role_id === roleId)) {
    const { queryKey } = panelMembersQuery(guildId);
    queryClient.setQueryData(queryKey, withMember({ ...member, roles: [...roles, { role_id: roleId }] }));
  }
  await queryClient.invalidateQueries({ queryKey: guildMembersKey(guildId) });
}
