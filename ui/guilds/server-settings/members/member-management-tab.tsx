/*
 * Shows a guild's members with search, role filter and sorting, and offers actions on one member
 * or on a selection. Members and roles are joined into `rows`, and `shown` is the filtered part of
 * them that the list displays. Kicking, banning or transferring from a row first stores a question
 * in `asked`, and the confirm dialog then runs the action of the same name. Rows and the batch bar
 * rest while their members are being changed or the cached list may be outdated.
 */
import { useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { SearchBox } from '../../../kit/controls/search-box.tsx';
import { EmptyState } from '../../../kit/display/empty-state.tsx';
import { FailedState } from '../../../kit/display/failed-state.tsx';
import { FilterIcon, SortIcon, UsersIcon } from '../../../kit/display/icons.ts';
import { VirtualList } from '../../../kit/display/virtual-list.tsx';
import { ConfirmDialog } from '../../../kit/layers/confirm-dialog.tsx';
import { Menu, MenuItem } from '../../../kit/layers/menu.tsx';
import { usePopup } from '../../../kit/layers/popup.ts';
import { listOf, textOf } from '../../../kit/record.ts';
import { toggled } from '../../../kit/toggled.ts';
import { getServerLevelTier } from '../../../service/guild/levels/server-level.ts';
import { useChangingMembers } from '../../../service/guild/member-changes.ts';
import { matchesSearch, PERSON_HEIGHT, PeopleSkeleton } from '../person.tsx';
import { membersQuery, rolesQuery } from '../settings-queries.ts';
import { Naming, TabPage } from '../tab-page.tsx';
import { BatchBar } from './batch-bar.tsx';
import { memberActions } from './member-actions.ts';
import { MEMBER_COLUMNS, type MemberQuestion, MemberRow } from './member-row.tsx';
import {
  isAssignable,
  MEMBER_SORT_OPTIONS,
  type MemberRights,
  type MemberRowData,
  type MemberSort,
  memberRows,
  type RoleOption,
  roleOptions,
} from './member-rows.ts';
import { RolePickerMenu } from './role-picker-menu.tsx';

/**
 * Stands for no filter. It is recognised by identity, so it has to remain one shared object.
 */
const EVERYBODY: RoleOption = { value: 'all', label: '@全体成员', color: '#96999e' };

/**
 * The keys are also names of member actions: the stored question picks both the texts here and the
 * function to run.
 */
const QUESTIONS = {
  kick: { title: '踢出成员', confirm: '踢出', before: '你确定要踢出', after: '，该操作无法撤销。' },
  ban: {
    title: '踢出并加入黑名单',
    confirm: '确认',
    before: '你确定要将',
    after: '踢出并加入黑名单，该操作无法撤销。',
  },
  transfer: {
    title: '转让服务器',
    confirm: '确认转让',
    before: '你确定要将服务器转让给',
    after: '？转让后你将成为普通成员，原有角色及单独授予的权限将被移除，该操作无法撤销。',
  },
};

interface MemberManagementTabProps {
  guildId: string;
  ownerId?: number;
  guildLevel?: number;
  rights: MemberRights;
}

/**
 * The button's label is fixed; the current order shows only as the marked item in the menu.
 */
function SortMenu({ sort, onSort }: { sort: MemberSort; onSort: (sort: MemberSort) => void }) {
  const menu = usePopup();
  return (
    <>
      <Button look="ghost" size="s" onClick={menu.toggle}>
        <SortIcon />
        综合排序
      </Button>
      {menu.anchor && (
        <Menu anchor={menu.anchor} onClose={menu.close} align="end" width={160}>
          {MEMBER_SORT_OPTIONS.map(({ value, label }) => (
            <MenuItem key={value} mark="radio" checked={value === sort} onSelect={() => onSort(value)}>
              {label}
            </MenuItem>
          ))}
        </Menu>
      )}
    </>
  );
}

export function MemberManagementTab({ guildId, ownerId, guildLevel, rights }: MemberManagementTabProps) {
  const members = useQuery(membersQuery(guildId, 'settings'));
  const roles = useQuery(rolesQuery(guildId));
  // Memoised because `rows` depends on it: a new array on each render would sort and join all
  // members again.
  const options = useMemo(() => roleOptions(listOf(roles.data)), [roles.data]);
  // Only these can be given or taken, while the filter menu offers all roles.
  const assignable = options.filter(isAssignable);

  // The initial order, before the user picks one from the menu.
  const [sort, setSort] = useState<MemberSort>('join_asc');
  const [filter, setFilter] = useState<RoleOption>();
  const [search, setSearch] = useState('');
  const rows = useMemo(
    () => memberRows(listOf(members.data?.list), options, ownerId, sort),
    [members.data, options, ownerId, sort],
  );
  const shown = useMemo(() => {
    // No filter yet and the entry for everybody both become undefined, which lets every row pass
    // the role test.
    const role = filter === EVERYBODY ? undefined : filter?.value;
    return rows.filter(({ user, roleIds }) => (!role || roleIds.includes(role)) && matchesSearch(user, search.trim()));
  }, [rows, filter, search]);

  /** Undefined outside batch mode. */
  const [selection, setSelection] = useState<ReadonlySet<number>>();
  // Follows the order of ticking and searches `rows`, not `shown`, so members hidden by a filter
  // stay selected. Ids without a row are dropped: with 7, 3 and 9 ticked and 9 gone from the list,
  // it gives the rows of 7 and 3.
  const selected = [...(selection ?? [])].flatMap((id) => rows.find(({ user }) => user.user_id === id) ?? []);
  // Unticks a kicked member. The `has` check matters because toggling an id that isn't ticked
  // would add it, and it leaves undefined alone when batch mode is off. Starting from `now`
  // respects ticks changed while a batch runs.
  const actions = memberActions(guildId, (id) => setSelection((now) => (now?.has(id) ? toggled(now, id) : now)));
  const isChanging = useChangingMembers(guildId);
  // Until the refetch on mount ends, the cached list may lack a change made on the last visit to the tab.
  const outdated = members.isFetching && !members.isFetchedAfterMount;
  // An outdated list makes every row rest, because actions such as muting send the opposite of the
  // value shown. Otherwise just the members being changed rest.
  const rests = ({ user }: MemberRowData) => outdated || isChanging(user.user_id);

  // Keeps the row as it was when the question was asked, so the dialog doesn't depend on later
  // changes to the list.
  const [asked, setAsked] = useState<{ question: MemberQuestion; member: MemberRowData }>();
  // The texts of 'kick' merely fill in while nothing is asked and the dialog is closed.
  const texts = QUESTIONS[asked?.question ?? 'kick'];
  // Holds the question from the render in which the user confirmed. It is cleared after the action
  // only if it is still the current one, so a question opened meanwhile survives.
  const answer = async () => {
    if (asked) await actions[asked.question](asked.member);
    setAsked((now) => (now === asked ? undefined : now));
  };

  const { level, memberLimit } = getServerLevelTier(guildLevel);
  // The two queries are judged differently. `isLoadingError` is true only if the first load
  // failed, so a failed refetch of the roles keeps the cached ones in use. `isError` covers
  // refetches too, so the member list gives way to the failure state even when older data exists.
  const failed = members.isError || roles.isLoadingError;
  return (
    <TabPage
      title="服务器成员"
      subtitle={`当前服务器等级Lv.${level}，支持人数上限${memberLimit.toLocaleString('zh-CN')}人`}
    >
      <div className="mb-3 flex items-center gap-3">
        <Button size="s" onClick={() => setSelection(selection ? undefined : new Set())}>
          {selection ? '取消操作' : '批量操作'}
        </Button>
        {selection && (
          <BatchBar
            selected={selected}
            assignable={assignable}
            rights={rights}
            actions={actions}
            resting={failed || selected.some(rests)}
          />
        )}
        <div className="ml-auto flex gap-1">
          <RolePickerMenu
            roles={[EVERYBODY, ...options]}
            active={filter?.value ?? ''}
            onSelect={setFilter}
            trigger={(toggle) => (
              <Button look="ghost" size="s" onClick={toggle}>
                <FilterIcon />
                <span className="max-w-32 truncate">{filter?.label ?? '筛选角色'}</span>
              </Button>
            )}
          />
          <SortMenu sort={sort} onSort={setSort} />
        </div>
      </div>
      <div className="mb-6 flex min-h-0 grow flex-col rounded-m bg-panel">
        <header className={`${MEMBER_COLUMNS} h-13 shrink-0 border-b border-line pr-3 pl-1.5 text-note text-muted`}>
          <span className="pl-3">{members.data?.total ?? 0} 成员</span>
          <span>添加身份</span>
          <SearchBox placeholder="搜索昵称/ID" value={search} onChange={setSearch} className="w-56 text-text" />
        </header>
        {failed ? (
          <FailedState onRetry={() => Promise.all([members.refetch(), roles.refetch()])} className="grow" />
        ) : members.isPending || roles.isPending ? (
          <PeopleSkeleton />
        ) : shown.length === 0 ? (
          <EmptyState icon={<UsersIcon />} title="暂无成员" className="grow" />
        ) : (
          <VirtualList
            label="成员"
            items={shown}
            itemKey={({ user }) => user.user_id}
            rowHeight={PERSON_HEIGHT}
            topKey={[sort, filter?.value, search].join()}
            className="min-h-0 grow p-1.5"
          >
            {(member) => (
              <MemberRow
                member={member}
                assignable={assignable}
                rights={rights}
                actions={actions}
                resting={rests(member)}
                selected={selection?.has(member.user.user_id)}
                onToggle={() => selection && setSelection(toggled(selection, member.user.user_id))}
                onAsk={(question) => setAsked({ question, member })}
              />
            )}
          </VirtualList>
        )}
      </div>
      <ConfirmDialog
        open={asked !== undefined}
        onClose={() => setAsked(undefined)}
        onConfirm={answer}
        title={texts.title}
        confirmText={texts.confirm}
        content={<Naming before={texts.before} name={textOf(asked?.member.user.nickname)} after={texts.after} />}
      />
    </TabPage>
  );
}
