// A guild's members as the panel beside a text channel groups and shows them.
import { recordsOf, textOf } from '../../../kit/record.ts';
import type { GuildMember, MemberRole } from '../../../service/guild/guild.ts';
import { memberMeritLabel } from '../../../service/guild/guild-members.ts';
import { friendCard, type UserCardProfile } from '../../../service/people/friend.ts';
import { isPresenceOnline } from '../../../service/people/presence.ts';

/** The member's named roles, except @everyone. */
export const shownRoles = ({ roles }: GuildMember): MemberRole[] =>
  recordsOf(roles).filter(({ name }) => name && name !== '@everyone');

/** The service takes the whole list, so it also holds the roles that are never shown. */
export const roleIdsWith = ({ roles }: GuildMember, roleId: string): string[] =>
  [...new Set([...recordsOf(roles).map(({ role_id }) => role_id), roleId])].filter(Boolean);

export interface MemberGroup {
  key: string;
  name: string;
  color?: string;
  members: GuildMember[];
}

export const OFFLINE_GROUP = 'offline';

/** Hoisted roles in the order of their first members, then the other members by presence. No group is empty. */
export function groupMembers(members: readonly GuildMember[]): MemberGroup[] {
  const hoisted = new Map<string, MemberGroup>();
  const online: MemberGroup = { key: 'online', name: '在线', members: [] };
  const offline: MemberGroup = { key: OFFLINE_GROUP, name: '离线', members: [] };
  const groupOf = (member: GuildMember) => {
    const role = shownRoles(member).find(({ hoist }) => hoist === true);
    if (!role) return isPresenceOnline(member.presence_status) ? online : offline;
    const key = `role ${role.role_id}`;
    const group = hoisted.get(key) ?? { key, name: textOf(role.name), color: role.color || '#96999e', members: [] };
    hoisted.set(key, group);
    return group;
  };
  for (const member of members) groupOf(member).members.push(member);
  return [...hoisted.values(), online, offline].filter((group) => group.members.length > 0);
}

/** A member in the shape that the card, the menu and the profile dialog expect. */
export interface PanelMember extends UserCardProfile {
  nickname?: string;
  gender?: string;
  meritLevelName?: string;
  roles: MemberRole[];
  universityRelation?: string;
}

/** The viewer's note, if any, replaces the name. */
export const toPanelMember = (member: GuildMember, note: string): PanelMember => ({
  ...friendCard(member, note),
  nickname: member.nickname,
  bio: member.bio,
  gender: member.gender,
  meritLevelName: memberMeritLabel(member),
  roles: shownRoles(member),
  universityRelation: member.university_relation,
});
