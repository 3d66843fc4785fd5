import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { EmptyState } from '../../../kit/display/empty-state.tsx';
import { Tag } from '../../../kit/display/tag.tsx';
import { BOUNTY_STATUS } from '../../../service/companion/bounty-rules.ts';
import { ActionButton, useAction } from '../../parts/action.tsx';
import { localDateTime } from '../../parts/local-time.ts';
import { BountyStatusTag } from '../bounty-status-tag.tsx';
import { OwnList, OwnRow } from './own-list.tsx';
import { type AppliedBountyEntry, appliedBountiesQuery } from './own-list-queries.ts';

const BOUNTY_MINE_TABS = [
  { value: 'applied', label: '我报名的' },
  { value: 'selected', label: '我中选的' },
  { value: 'active', label: '进行中' },
  { value: 'completed', label: '已完成' },
  { value: 'rejected', label: '已落选' },
];

function Result({ row }: { row: AppliedBountyEntry }) {
  if (row.is_rejected) return <Tag tone="quiet">已落选</Tag>;
  if (row.is_selected) return <Tag>已中选</Tag>;
  return <Tag tone="quiet">{row.status === BOUNTY_STATUS.closed ? '招募已关闭' : '已报名'}</Tag>;
}

export interface BountyAppliedListProps {
  viewerId?: string;
  /** Rejects when the bounty fails to load. */
  onOpen: (row: { id: number }) => Promise<void>;
}

export function BountyAppliedList({ viewerId, onOpen }: BountyAppliedListProps) {
  const [{ tab, page }, setPlace] = useState({ tab: 'applied', page: 1 });
  const opening = useAction();
  const query = useQuery({
    ...appliedBountiesQuery(viewerId, tab, page),
    enabled: Boolean(viewerId),
  });
  if (!viewerId) return <EmptyState title="请先登录后查看我的悬赏。" className="py-20" />;

  const choose = (chosen: string) => {
    setPlace({ tab: chosen, page: 1 });
    opening.setError('');
  };
  return (
    <OwnList
      query={query}
      tabs={{ label: '我的悬赏分类', tabs: BOUNTY_MINE_TABS, value: tab, onChange: choose }}
      page={page}
      onPage={(next) => setPlace({ tab, page: next })}
      loadingText="正在加载我的悬赏…"
      emptyText="该分类暂无悬赏记录。"
      error={opening.error}
    >
      {(row) => (
        <OwnRow
          key={row.application_id}
          bounty={row}
          marks={
            <>
              <BountyStatusTag status={row.status} />
              <Result row={row} />
            </>
          }
          party={`发布者：${row.publisher_nickname || '悬赏发起人'}`}
          time={`报名于 ${localDateTime(row.applied_at)}`}
        >
          <ActionButton action={opening} busyText="正在打开…" onRun={() => onOpen(row)} className="w-26">
            查看详情
          </ActionButton>
        </OwnRow>
      )}
    </OwnList>
  );
}
