/*
 * Shows who has applied for a bounty and lets its publisher choose one of them. The data, the
 * permissions and the action all come from the shared detail source; nothing is stored here. A
 * fetch or a pending action disables refreshing, paging and choosing together, so a choice is made
 * from a list at rest. Other viewers see the same panel without the choice.
 */
import { Button } from '../../../kit/controls/button.tsx';
import { MessageLine } from '../../../kit/display/message-line.tsx';
import { Skeleton } from '../../../kit/display/skeleton.tsx';
import { BOUNTY_STATUS } from '../../../service/companion/bounty-rules.ts';
import { companionError } from '../../../service/companion/companion.ts';
import { ApplicantList } from '../panels/applicant-list.tsx';
import { Panel, PanelNote } from '../panels/panel.tsx';
import type { BountyDetail } from './use-bounty-detail.ts';

interface DetailApplicantsProps {
  source: BountyDetail;
  /**
   * Shown in the caption. The list itself can be shorter, because it holds only the pages loaded
   * so far.
   */
  count: number;
  /**
   * Also handed to the applicant list as its contact handler.
   */
  onClose: () => void;
}

/**
 * The order of the cases matters. Loaded applicants stay visible below the error line when a
 * refetch fails. An empty list is announced only after a successful read. A failed record comes
 * next, and the placeholders remain for loading, but not beside a list error.
 */
export function DetailApplicants({ source, count, onClose }: DetailApplicantsProps) {
  const { detail, record, permissions, pending, perform } = source;
  const { query, list } = source.applicants;
  // Includes background polls, not just the first load. perform would refuse a selection during
  // such a fetch, so the buttons are disabled for the same time.
  const waiting = query.isFetching || pending !== '';
  return (
    <Panel
      title="报名列表"
      caption={`${count} 人已报名`}
      control={
        <Button size="s" look="ghost" disabled={!record || waiting} onClick={() => void query.refetch()}>
          {query.isRefetching ? '刷新中…' : '刷新'}
        </Button>
      }
    >
      {record && query.isError && (
        <MessageLine retryText="重新加载" onRetry={query.refetch}>
          {companionError(query.error)}
        </MessageLine>
      )}
      {record && list.length > 0 ? (
        <ApplicantList
          bounty={record}
          applications={list}
          tellsOutcome
          choice={
            permissions.owner
              ? {
                  enabled: permissions.canSelect && !waiting,
                  running: pending === 'select',
                  // The returned boolean is dropped, because a refusal or failure is kept in the
                  // action state.
                  onSelect: (application_id) => void perform('select', { application_id }),
                  onContact: onClose,
                }
              : undefined
          }
        />
      ) : record && query.isSuccess ? (
        <PanelNote>
          暂时还没有用户报名。
          {permissions.owner ? '有新报名后可在这里选择接单者。' : '符合任务要求的话，来成为第一位报名者吧。'}
        </PanelNote>
      ) : detail.isError ? (
        <PanelNote>任务信息读取失败，重新加载后可查看报名列表。</PanelNote>
      ) : (
        !query.isError && (
          <div role="status" aria-label="正在加载报名者" className="grid gap-2">
            <Skeleton className="h-14" />
            <Skeleton className="h-14" />
          </div>
        )
      )}
      {query.hasNextPage && (
        <Button size="s" disabled={waiting} onClick={() => void query.fetchNextPage()} className="justify-self-center">
          {query.isFetchingNextPage ? '正在加载…' : '加载更多报名者'}
        </Button>
      )}
      {permissions.owner && record?.status === BOUNTY_STATUS.open && (
        <p className="text-hint text-faint">仅可选择一位接单者，选定后需确认开启任务。</p>
      )}
    </Panel>
  );
}
