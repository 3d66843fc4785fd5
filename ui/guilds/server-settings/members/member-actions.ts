/** A manager's actions on one or several members. The lists are refetched after a failure too. */
import type { QueryKey } from '@tanstack/react-query';
import { textOf } from '../../../kit/record.ts';
import { answerOf } from '../../../service/client.ts';
import { READ_WITHIN_MS } from '../../../service/fetch-in-time.ts';
import { guildKey, guildMembersKey } from '../../../service/guild/guild-queries.ts';
import { whileChanging } from '../../../service/guild/member-changes.ts';
import {
  deleteApiGuildsByIdMembersByUid,
  patchApiGuildsByIdMembersByUidMute,
  postApiGuildsByIdTransfer,
  putApiGuildsByIdBansByUid,
  putApiGuildsByIdMembersByUidRoles,
} from '../../../service/operations/guilds.ts';
import { readLatest, refreshQueries } from '../../../service/query-client.ts';
import { withToast } from '../../../service/window/with-toast.ts';
import { bansQuery, membersQuery } from '../settings-queries.ts';
import { type MemberRowData, type RoleOption, roleIdsOf } from './member-rows.ts';

export type MemberActions = ReturnType<typeof memberActions>;

/**
 * `onKicked` is called for each member as soon as the kick is answered, not at the end of the
 * batch, so it has also run for those removed before a later failure.
 */
export function memberActions(id: string, onKicked: (userId: number) => void) {
  // Handles one member. It must reject on failure, since that is what stops the batch.
  type Step = (row: MemberRowData) => Promise<unknown>;
  const pathOf = ({ user }: MemberRowData) => ({ id, uid: user.user_id });
  const nameOf = ({ user }: MemberRowData) => textOf(user.nickname);

  // The same query the member tab reads, with a time limit on the wait.
  const readMembers = () => readLatest(membersQuery(id, 'settings'), READ_WITHIN_MS);

  // The common path of all actions; those on one member pass a list of one. `alsoStale` names what
  // else the action outdates besides the member list.
  const each = (rows: MemberRowData[], step: Step, done: string, failed: string, alsoStale: QueryKey[] = []) =>
    whileChanging(
      id,
      rows.map(({ user }) => user.user_id),
      async () => {
        await withToast({ done, failed }, async () => {
          // One at a time, and a rejection ends the loop: if the second of three fails, the first
          // stays changed and the third is never sent.
          for (const row of rows) await step(row);
        });
        // Still inside the work given to `whileChanging`, so the refetch belongs to the change.
        await refreshQueries(guildMembersKey(id), ...alsoStale);
      },
    );

  /** The request replaces all roles of the member, so they are read again first, once for all members. */
  const withRole = ({ value }: RoleOption, held: boolean): Step => {
    // Lives as long as one action: its rows share the reading, and the next action reads anew.
    let reading: ReturnType<typeof readMembers> | undefined;
    return async (row) => {
      // Stores the promise rather than its result, so the read starts with the first row and later
      // rows await the same one.
      reading ??= readMembers();
      // Falls back to the row as shown if the read yields nothing or lacks the member.
      const member = (await reading)?.list.find(({ user_id }) => user_id === row.user.user_id) ?? row.user;
      // Removing the role first prevents duplicates. For a member with a and b, giving b sends a,
      // b, and taking b sends a.
      const others = roleIdsOf(member).filter((other) => other !== value);
      const role_ids = held ? [...others, value] : others;
      return answerOf(putApiGuildsByIdMembersByUidRoles({ path: pathOf(row), body: { role_ids } }));
    };
  };
  // Sends only the one flag it was given.
  const silence =
    (body: { muted: boolean } | { deafened: boolean }): Step =>
    (row) =>
      answerOf(patchApiGuildsByIdMembersByUidMute({ path: pathOf(row), body }));
  const kick: Step = async (row) => {
    await answerOf(deleteApiGuildsByIdMembersByUid({ path: pathOf(row) }));
    onKicked(row.user.user_id);
  };
  // The ban is requested only after the kick was answered; if the kick fails, the member is not
  // banned either.
  const ban: Step = async (row) => {
    await kick(row);
    await answerOf(putApiGuildsByIdBansByUid({ path: pathOf(row), body: {} }));
  };
  const transfer: Step = ({ user }) =>
    answerOf(postApiGuildsByIdTransfer({ path: { id }, body: { target_user_id: user.user_id } }));
  // A ban changes the guild and its blacklist too, so both are refetched along with the members.
  const afterBan = [guildKey(id), bansQuery(id).queryKey];

  return {
    giveRole: (row: MemberRowData, role: RoleOption) =>
      each([row], withRole(role, true), '角色分配成功', '角色分配失败'),
    takeRole: (row: MemberRowData, role: RoleOption) =>
      each([row], withRole(role, false), role.label ? `已移除「${role.label}」角色` : '角色移除成功', '角色移除失败'),
    // The new value and the text both derive from the row as shown: for a muted member it sends
    // false and reports the unmuting.
    mute: (row: MemberRowData) =>
      each([row], silence({ muted: !row.user.muted }), row.user.muted ? '已取消静音' : '已静音', '操作失败'),
    deafen: (row: MemberRowData) =>
      each(
        [row],
        silence({ deafened: !row.user.deafened }),
        row.user.deafened ? '已取消耳机静音' : '已耳机静音',
        '操作失败',
      ),
    kick: (row: MemberRowData) => each([row], kick, `已踢出 ${nameOf(row)}`, '踢出失败', [guildKey(id)]),
    ban: (row: MemberRowData) => each([row], ban, `已将 ${nameOf(row)} 加入黑名单`, '操作失败', afterBan),
    transfer: (row: MemberRowData) =>
      each([row], transfer, `已将服务器转让给 ${nameOf(row)}`, '转让失败', [guildKey(id)]),

    // `withRole` is called once for the batch, which is what makes all rows share one reading.
    giveRoleToAll: (rows: MemberRowData[], role: RoleOption) =>
      each(rows, withRole(role, true), '角色添加成功', '添加角色失败'),
    takeRoleFromAll: (rows: MemberRowData[], role: RoleOption) =>
      each(rows, withRole(role, false), '角色移除成功', '移除角色失败'),
    kickAll: (rows: MemberRowData[]) => each(rows, kick, `已踢出 ${rows.length} 名成员`, '踢出失败', [guildKey(id)]),
    banAll: (rows: MemberRowData[]) => each(rows, ban, `已将 ${rows.length} 名成员加入黑名单`, '操作失败', afterBan),
  };
}
