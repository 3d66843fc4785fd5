/** Builds the rows of the member management tab. */
import { recordsOf, textOf } from '../../../kit/record.ts';
import { type GuildMember, type GuildRole, MEMBER_ROLE_COLORS } from '../../../service/guild/guild.ts';
import { ADMIN_ROLE } from '../roles/role-editor.ts';

export interface RoleOption {
  value: string;
  label: string;
  color: string;
}

export interface MemberRowData {
  user: GuildMember;
  isOwner: boolean;
  /** The roles that are shown. */
  roles: RoleOption[];
  /** All of the member's roles, including hidden ones: an update sends the full list. */
  roleIds: string[];
}

export interface MemberRights {
  /** The signed-in user owns the guild. */
  isOwner: boolean;
  canKick: boolean;
  canBan: boolean;
  canManageRoles: boolean;
}

export const MEMBER_SORT_OPTIONS = [
  { value: 'join_asc', label: '最早加入' },
  { value: 'join_desc', label: '最近加入' },
] as const;
export type MemberSort = (typeof MEMBER_SORT_OPTIONS)[number]['value'];

export const roleOptions = (roles: GuildRole[]): RoleOption[] =>
  roles
    .filter(({ name }) => name !== '@everyone')
    .map(({ id, name, color }, index) => ({
      value: textOf(id),
      label: textOf(name),
      color: textOf(color) || (MEMBER_ROLE_COLORS[index % MEMBER_ROLE_COLORS.length] as string),
    }));

export const roleIdsOf = ({ roles }: GuildMember): string[] =>
  recordsOf(roles).flatMap(({ role_id }) => textOf(role_id) || []);

export const isAssignable = ({ label }: RoleOption) => label.trim() !== ADMIN_ROLE;

/** ISO times sort as plain text; `localeCompare` would first load a collator. */
const compareTimes = (a: string, b: string) => Number(a > b) - Number(a < b);

/** Sorted by rank (owner, members with a role, the rest), then by join time. */
export function memberRows(
  members: GuildMember[],
  options: RoleOption[],
  ownerId: number | undefined,
  sort: MemberSort,
): MemberRowData[] {
  const optionOf = new Map(options.map((option) => [option.value, option]));
  const direction = sort === 'join_asc' ? 1 : -1;
  return members
    .map((user) => {
      const roleIds = roleIdsOf(user);
      const roles = roleIds.flatMap((id) => optionOf.get(id) ?? []);
      const isOwner = Number(user.user_id) === ownerId;
      const rank = isOwner ? 2 : Math.min(1, roles.length);
      return { row: { user, isOwner, roleIds, roles }, rank, joined: textOf(user.joined_at) };
    })
    .sort((a, b) => b.rank - a.rank || direction * compareTimes(a.joined, b.joined))
    .map(({ row }) => row);
}
