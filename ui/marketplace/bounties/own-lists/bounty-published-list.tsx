import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { pageCount } from '../../../kit/controls/pager.tsx';
import { EmptyState } from '../../../kit/display/empty-state.tsx';
import { ArrowLeftIcon } from '../../../kit/display/icons.ts';
import { BOUNTY_STATUS } from '../../../service/companion/bounty-rules.ts';
import { localDateTime } from '../../parts/local-time.ts';
import { BountyManage } from '../bounty-manage.tsx';
import { BountyStatusTag } from '../bounty-status-tag.tsx';
import { OwnList, OwnRow } from './own-list.tsx';
import { PAGE_SIZE, type PublishedBountyEntry, publishedBountiesQuery } from './own-list-queries.ts';

const BOUNTY_PUBLISHED_FILTERS = [
  { value: '', label: '全部' },
  { value: '0', label: '招募中' },
  { value: '3', label: '待开启' },
  { value: '4', label: '进行中' },
  { value: '2', label: '已完成' },
  { value: '1', label: '已关闭' },
  { value: '5', label: '仲裁中' },
];

const WITHOUT_ACTIONS: number[] = [BOUNTY_STATUS.closed, BOUNTY_STATUS.completed, BOUNTY_STATUS.arbitration];

const scrollToTop = (view: HTMLElement | null) => void view?.closest('.overflow-y-auto')?.scrollTo(0, 0);

/** The viewer's own bounties, of which one can be managed in place. */
export function BountyPublishedList({ viewerId }: { viewerId?: string }) {
  const [{ filter, page }, setPlace] = useState({ filter: '', page: 1 });
  const [managedId, setManagedId] = useState<number>();
  const query = useQuery({
    ...publishedBountiesQuery(viewerId, filter, page),
    // Re-enabling the query refetches the list.
    enabled: Boolean(viewerId) && managedId === undefined,
  });
  if (!viewerId) return <EmptyState title="请先登录后查看我发布的悬赏。" className="py-20" />;

  if (managedId !== undefined) {
    const back = () => setManagedId(undefined);
    return (
      <div ref={scrollToTop} className="flex grow flex-col gap-3">
        <Button size="s" look="ghost" ignoreDoubleClick onClick={back} className="self-start">
          <ArrowLeftIcon />
          返回我发布的悬赏
        </Button>
        <BountyManage taskId={managedId} viewerId={viewerId} onClose={back} />
      </div>
    );
  }

  const pages = pageCount(query.data?.total, PAGE_SIZE);
  if (query.isSuccess && !query.isFetching && page > pages) setPlace({ filter, page: pages });
  return (
    <OwnList
      query={query}
      tabs={{
        label: '我发布的悬赏状态',
        tabs: BOUNTY_PUBLISHED_FILTERS,
        value: filter,
        onChange: (chosen) => setPlace({ filter: chosen, page: 1 }),
      }}
      page={page}
      onPage={(next) => setPlace({ filter, page: next })}
      loadingText="正在加载我发布的悬赏…"
      emptyText="该状态下暂无已发布的悬赏。"
    >
      {(row) => <PublishedRow key={row.id} row={row} onOpen={() => setManagedId(row.id)} />}
    </OwnList>
  );
}

function PublishedRow({ row, onOpen }: { row: PublishedBountyEntry; onOpen: () => void }) {
  const { status, applicants = 0, pending_applicants = 0, selected_user_id, selected_nickname } = row;
  return (
    <OwnRow
      bounty={row}
      marks={
        <>
          <BountyStatusTag status={status} label={status === BOUNTY_STATUS.open ? '招募中' : undefined} />
          <span className="shrink-0 text-hint text-muted">
            {applicants} 人报名{pending_applicants > 0 && ` · ${pending_applicants} 人待处理`}
          </span>
        </>
      }
      party={selected_user_id ? `接单者：${selected_nickname || '已选定'}` : ''}
      time={`发布于 ${localDateTime(row.created_at)}`}
    >
      <Button ignoreDoubleClick onClick={onOpen} className="w-26">
        {WITHOUT_ACTIONS.includes(status) ? '查看记录' : '管理悬赏'}
      </Button>
    </OwnRow>
  );
}
