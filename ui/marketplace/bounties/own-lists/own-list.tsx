/** Components shared by the lists of applied and of published bounties. */
import type { UseQueryResult } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { Pager, pageCount } from '../../../kit/controls/pager.tsx';
import { Tabs, type TabsProps } from '../../../kit/controls/tabs.tsx';
import { EmptyState } from '../../../kit/display/empty-state.tsx';
import { TrophyIcon } from '../../../kit/display/icons.ts';
import { LoadingState } from '../../../kit/display/loading-state.tsx';
import { MessageLine } from '../../../kit/display/message-line.tsx';
import { recordsOf } from '../../../kit/record.ts';
import { BOUNTY_STATUS } from '../../../service/companion/bounty-rules.ts';
import { companionError, money, type PagedList } from '../../../service/companion/companion.ts';
import { ReadFailure } from '../../parts/read-failure.tsx';
import { ServiceGameIcon } from '../../parts/service-game-icon.tsx';
import { Reward } from '../panels/panel.tsx';
import { type OwnBounty, PAGE_SIZE } from './own-list-queries.ts';

interface OwnListProps<Row> {
  query: UseQueryResult<PagedList<Row>>;
  tabs: TabsProps<string>;
  page: number;
  onPage: (page: number) => void;
  loadingText: string;
  emptyText: string;
  error?: string;
  children: (row: Row) => ReactNode;
}

export function OwnList<Row extends object>(list: OwnListProps<Row>) {
  const { query, tabs, page, onPage, loadingText, emptyText, error, children } = list;
  const rows = recordsOf(query.data?.list);
  const total = query.data?.total ?? 0;
  return (
    <div className="grid grid-cols-1 gap-3">
      <div className="flex items-center justify-between border-b border-line">
        <Tabs {...tabs} className="self-end" />
        <Button
          size="s"
          look="ghost"
          disabled={query.isFetching}
          onClick={() => void query.refetch()}
          className="mb-1.5"
        >
          刷新
        </Button>
      </div>
      {!query.data &&
        (query.isError ? (
          <ReadFailure query={query} retryText="重新加载" />
        ) : (
          <LoadingState>{loadingText}</LoadingState>
        ))}
      <MessageLine retryText="重新加载" onRetry={query.refetch}>
        {query.data && query.isError && companionError(query.error)}
      </MessageLine>
      {rows.length > 0 && <ul className="grid grid-cols-1 gap-2.5">{rows.map(children)}</ul>}
      {query.isSuccess && rows.length === 0 && <EmptyState icon={<TrophyIcon />} title={emptyText} className="py-20" />}
      <MessageLine className="sticky bottom-0 backdrop-blur-xl backdrop-brightness-20">{error}</MessageLine>
      {query.isSuccess && (
        <Pager
          label="悬赏分页"
          lead={`共 ${total} 条 · `}
          page={page}
          pages={pageCount(total, PAGE_SIZE)}
          disabled={query.isFetching}
          onChange={onPage}
        />
      )}
    </div>
  );
}

interface OwnRowProps {
  bounty: OwnBounty;
  /** Beside the title. */
  marks: ReactNode;
  /** The other party, shown after the game and the service type. */
  party: string;
  time: string;
  children: ReactNode;
}

export function OwnRow({ bounty, marks, party, time, children }: OwnRowProps) {
  const { status, title, game = '', service_type, reward_amount } = bounty;
  const outline = status === BOUNTY_STATUS.arbitration ? 'inset-ring inset-ring-warning/40' : '';
  return (
    <li aria-label={title} className={`flex items-center gap-4 rounded-m bg-raised p-4 ${outline}`}>
      <ServiceGameIcon game={game} named={false} className="size-12" />
      <div className="min-w-0 grow">
        <div className="flex items-center gap-2">
          <b title={title} className="truncate font-semibold">
            {title}
          </b>
          {marks}
        </div>
        <p className="truncate text-note text-muted">
          {[game, service_type || '游戏服务', party].filter(Boolean).join(' · ')}
        </p>
        <p className="text-hint text-faint">{time}</p>
      </div>
      <Reward yuan={money(reward_amount)} />
      {children}
    </li>
  );
}
