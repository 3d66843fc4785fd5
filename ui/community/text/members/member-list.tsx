/*
 * Lists a guild's members under group headings in one virtual list. The members are grouped and
 * flattened into a single sequence of entries, from which the list takes keys, heights and rows;
 * scrolling near the end asks for the next page. Without entries, NoMembers decides between
 * failure, loading and an empty notice.
 */
import type { UseInfiniteQueryResult } from '@tanstack/react-query';
import { useMemo } from 'react';
import { EmptyState } from '../../../kit/display/empty-state.tsx';
import { FailedState } from '../../../kit/display/failed-state.tsx';
import { UsersIcon } from '../../../kit/display/icons.ts';
import { LoadingLine } from '../../../kit/display/loading-state.tsx';
import { VirtualList } from '../../../kit/display/virtual-list.tsx';
import { resolveUserNote, type UserNotes } from '../../../messaging/people/user-notes.ts';
import type { GuildMember } from '../../../service/guild/guild.ts';
import { nextPageWithin } from '../side-panel.tsx';
import { MEMBER_ROW_HEIGHT, MemberRow, type MemberRowActions } from './member-row.tsx';
import { groupMembers, type MemberGroup, OFFLINE_GROUP } from './panel-member.ts';

/**
 * Serves both as the height reported to the virtual list and as the heading's own style. The two
 * must agree, or the rows below would be placed wrongly.
 */
const HEADING_HEIGHT = 36;

/** An entry without a member is the group's heading. */
type Entry = { group: MemberGroup; member?: GuildMember };

interface MemberListProps extends MemberRowActions {
  pages: UseInfiniteQueryResult;
  members: readonly GuildMember[];
  notes: UserNotes;
  ownerId: string;
}

export function MemberList({ pages, members, notes, ownerId, ...on }: MemberListProps) {
  // Each group contributes its heading and then its members: groups of two and one members give
  // five entries, with headings at indexes 0 and 3.
  const entries = useMemo(
    () =>
      groupMembers(members).flatMap((group): Entry[] => [
        { group },
        ...group.members.map((member) => ({ group, member })),
      ]),
    [members],
  );
  if (entries.length === 0) return <NoMembers pages={pages} />;
  // Keys must be unique across headings and members, as both share one list. The owner check
  // converts the member's id to a string, because ownerId is one.
  return (
    <VirtualList
      label="成员"
      items={entries}
      itemKey={({ group, member }) => member?.user_id ?? group.key}
      rowHeight={({ member }) => (member ? MEMBER_ROW_HEIGHT : HEADING_HEIGHT)}
      onScroll={nextPageWithin(100, pages)}
      footer={pages.isFetchingNextPage && <LoadingLine />}
      className="h-full pb-2"
    >
      {({ group, member }) =>
        member ? (
          <MemberRow
            {...on}
            member={member}
            note={resolveUserNote(notes, member.user_id)}
            isOwner={String(member.user_id) === ownerId}
            dimmed={group.key === OFFLINE_GROUP}
          />
        ) : (
          <h2 style={{ height: HEADING_HEIGHT }} className="flex items-end gap-1 px-4 pb-0.5 text-hint text-faint">
            <span style={{ color: group.color }} className="truncate">
              {group.name}
            </span>{' '}
            <span className="shrink-0">- {group.members.length}</span>
          </h2>
        )
      }
    </VirtualList>
  );
}

/**
 * Failure is tested before loading: retrying a failed first load counts as loading too, and would
 * otherwise replace the notice and its retry state with the loading line.
 */
function NoMembers({ pages }: { pages: UseInfiniteQueryResult }) {
  // Compare timestamps, as the query's `error` is cleared during a refetch.
  if (pages.errorUpdatedAt > pages.dataUpdatedAt) {
    return (
      <FailedState
        title="成员列表加载失败"
        onRetry={pages.refetch}
        retryText={pages.isFetching ? '正在重试...' : '重新加载'}
        retrying={pages.isFetching}
        className="mt-10"
      />
    );
  }
  // True only during a fetch with no data yet, so a finished load without members falls through to
  // the empty notice.
  if (pages.isLoading) return <LoadingLine>成员加载中...</LoadingLine>;
  return <EmptyState icon={<UsersIcon />} title="暂无成员" className="mt-10" />;
}
