/*
 * Turns the list of invitees into a table, or into a notice when there are none. Completed rows
 * stand out through a tinted background, a coloured status and text that is not muted.
 */
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { UsersIcon } from '../../kit/display/icons.ts';
import type { Invitee } from '../../service/operations/referral.ts';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { inviteTime } from './rewards.ts';

export function InviteeTable({ invitees }: { invitees: Invitee[] }) {
  // Returns before the table is built, so column headings do not appear without rows.
  if (invitees.length === 0) {
    return <EmptyState icon={<UsersIcon />} title="暂无召集记录" className="rounded-m bg-raised py-7" />;
  }
  // Rows keep the order of the list and are keyed by user id, so a user may occur just once. A
  // missing contribution counts as 0 and reads +0, and a missing nickname gets a fixed label. Cell
  // height and padding are set on the table through child selectors, so a new column needs no
  // classes for them.
  return (
    <table className="w-full overflow-hidden rounded-m bg-raised text-left [&_td]:h-12 [&_td]:px-4 [&_th]:h-9 [&_th]:px-4">
      <thead className="text-hint text-faint">
        <tr>
          <th className="font-normal">玩家昵称</th>
          <th className="font-normal">邀请时间</th>
          <th className="font-normal">完成</th>
          <th className="text-right font-normal">累计贡献</th>
        </tr>
      </thead>
      <tbody>
        {invitees.map(({ user_id, nickname, avatar, invited_at, completed, contribution_points = 0 }) => (
          <tr key={user_id} className={`border-line border-t ${completed ? 'bg-accent/7' : 'text-muted'}`}>
            <td>
              <span className="flex items-center gap-2.5">
                <UserAvatar userId={user_id} avatar={avatar} showFrame={false} className="size-7" />
                <span className="max-w-50 truncate">{nickname || '未命名玩家'}</span>
              </span>
            </td>
            <td className="text-note tabular-nums">{inviteTime(invited_at)}</td>
            <td className={completed ? 'text-success' : ''}>{completed ? '已完成' : '未完成'}</td>
            <td className="text-right font-semibold tabular-nums">+{contribution_points}</td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}
