import type { ReactNode } from 'react';
import { SearchBox } from '../../../kit/controls/search-box.tsx';
import { CloseIcon, CrownIcon, PlusIcon, ShieldIcon } from '../../../kit/display/icons.ts';
import { Tag } from '../../../kit/display/tag.tsx';
import { textOf } from '../../../kit/record.ts';
import type { GuildRole } from '../../../service/guild/guild.ts';
import { UserAvatar } from '../../../service/people/user-avatar.tsx';
import { ADMIN_ROLE } from '../roles/role-editor.ts';
import { findCandidates, memberHint, type OverrideMember } from './override-members.ts';
import { type OverrideTarget, TargetType } from './permission-overrides.ts';

const ROW = 'flex min-h-8.5 w-full shrink-0 items-center gap-2 rounded-s px-2 text-left text-note';

function Column({ title, head, children }: { title: string; head?: ReactNode; children: ReactNode }) {
  return (
    <section aria-label={title} className="min-w-0 rounded-m bg-page p-1.5">
      <h5 className="px-2 py-1 text-hint text-faint">{title}</h5>
      {head}
      <div className="flex max-h-44 flex-col overflow-y-auto">{children}</div>
    </section>
  );
}

const Note = ({ children }: { children: ReactNode }) => <p className="px-2 py-2 text-note text-faint">{children}</p>;

interface WhitelistProps {
  roles: GuildRole[];
  members: OverrideMember[];
  /** Shown in place of the member candidates while they are unavailable. */
  membersNote?: ReactNode;
  search: string;
  onSearch: (search: string) => void;
  isAllowed: (target: OverrideTarget) => boolean;
  onAllow: (target: OverrideTarget, allowed: boolean) => void;
}

/** The roles and members whitelisted for one permission, beside the candidates to add. */
export function Whitelist({ roles, members, membersNote, search, onSearch, isAllowed, onAllow }: WhitelistProps) {
  const roleTarget = ({ id }: GuildRole) => ({ targetType: TargetType.role, targetId: textOf(id) });
  const memberTarget = ({ id }: OverrideMember) => ({ targetType: TargetType.member, targetId: id });

  const entry = (target: OverrideTarget, content: ReactNode) => {
    const allowed = isAllowed(target);
    return (
      <button
        key={target.targetId}
        type="button"
        // Ignore the second click of a double click: the next entry has moved under the pointer.
        onClick={({ detail }) => detail < 2 && onAllow(target, !allowed)}
        className={`group ${ROW} -outline-offset-2 hover:bg-hover`}
      >
        {content}
        {allowed ? (
          <CloseIcon className="ml-auto size-3.5 text-muted" />
        ) : (
          <PlusIcon className="ml-auto size-3.5 text-accent opacity-0 group-hover:opacity-100 group-focus-visible:opacity-100" />
        )}
      </button>
    );
  };
  const roleEntry = (role: GuildRole) =>
    entry(
      roleTarget(role),
      <>
        <ShieldIcon className="size-4" style={{ color: textOf(role.color) }} />
        <span className="truncate">{role.is_default ? '所有成员' : textOf(role.name) || '未命名身份组'}</span>
      </>,
    );
  const memberEntry = (member: OverrideMember) =>
    entry(
      memberTarget(member),
      <>
        <UserAvatar avatar={member.avatar} showFrame={false} className="size-7" />
        <span className="min-w-0 py-1 leading-4">
          <span className="block truncate">{member.name}</span>
          <span className="block truncate text-hint text-muted">{memberHint(member)}</span>
        </span>
      </>,
    );

  const freeRoles = roles.filter((role) => !isAllowed(roleTarget(role)));
  const chosenMembers = members.filter((member) => isAllowed(memberTarget(member)));
  const candidates = findCandidates(
    members.filter((member) => !chosenMembers.includes(member)),
    search,
  );
  return (
    <div className="mb-4 grid grid-cols-2 gap-2">
      <Column title="已选身份组">
        <p className={ROW}>
          <CrownIcon className="size-4 text-warning" />
          {ADMIN_ROLE}
          <Tag tone="quiet" className="ml-auto">
            创建者
          </Tag>
        </p>
        {roles.filter((role) => !freeRoles.includes(role)).map(roleEntry)}
      </Column>
      <Column title="可选身份组">
        {freeRoles.length > 0 ? freeRoles.map(roleEntry) : <Note>暂无可选身份组</Note>}
      </Column>
      <Column title="已选成员">
        {chosenMembers.length > 0 ? chosenMembers.map(memberEntry) : <Note>暂无成员</Note>}
      </Column>
      <Column
        title="可选成员"
        head={<SearchBox placeholder="搜成员" value={search} onChange={onSearch} className="mb-1" />}
      >
        {!membersNote && candidates.length > 0 ? candidates.map(memberEntry) : <Note>{membersNote || '没有成员'}</Note>}
      </Column>
    </div>
  );
}
