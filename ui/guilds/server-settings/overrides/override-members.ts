import { recordsOf, textOf } from '../../../kit/record.ts';
import type { GuildMember } from '../../../service/guild/guild.ts';
import { type PermissionOverride, TargetType } from './permission-overrides.ts';

export interface OverrideMember {
  id: string;
  name: string;
  avatar?: string;
  uid: string;
  roles: string[];
}

const CANDIDATES = 12;
const { compare } = new Intl.Collator('zh-Hans-CN');

/** The loaded members, followed by members known only from an override. */
export function memberDirectory(members: GuildMember[], overrides: PermissionOverride[]): OverrideMember[] {
  const directory = new Map<string, OverrideMember>();
  const add = (id: string, member?: GuildMember) => {
    if (directory.has(id)) return;
    const roles = recordsOf(member?.roles).flatMap(({ name }) => textOf(name) || []);
    directory.set(id, {
      id,
      name: textOf(member?.nickname) || `用户 ${id}`,
      avatar: member?.avatar,
      uid: textOf(member?.uid),
      roles,
    });
  };
  for (const member of members) add(textOf(member.user_id), member);
  for (const { targetType, targetId } of overrides) if (targetType === TargetType.member) add(targetId);
  return [...directory.values()];
}

export function findCandidates(members: OverrideMember[], search: string): OverrideMember[] {
  const wanted = search.trim().toLowerCase();
  return members
    .filter(({ name, id, uid, roles }) =>
      [name, id, uid, ...roles].filter(Boolean).join(' ').toLowerCase().includes(wanted),
    )
    .sort((a, b) => compare(a.name, b.name))
    .slice(0, CANDIDATES);
}

export function memberHint({ id, uid, roles }: OverrideMember): string {
  if (roles.length > 0) return roles.slice(0, 2).join('、');
  return uid && uid !== id ? `UID ${uid}` : `ID ${id}`;
}
