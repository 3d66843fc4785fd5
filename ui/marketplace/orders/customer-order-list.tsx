import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Pager, pageCount } from '../../kit/controls/pager.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { OrderIcon } from '../../kit/display/icons.ts';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { recordsOf } from '../../kit/record.ts';
import { companionError, companionQuery, money, type PagedList } from '../../service/companion/companion.ts';
import type { CompanionOrder } from '../../service/companion/companion-order.ts';
import { useUser } from '../../service/session/current-user.ts';
import { localDateTime } from '../parts/local-time.ts';
import { ReadFailure } from '../parts/read-failure.tsx';
import { ServiceGameIcon } from '../parts/service-game-icon.tsx';
import { CustomerOrder } from './customer-order.tsx';
import { LIST_POLL_MS } from './order-queries.ts';
import { OrderStatusTag } from './order-status.tsx';

const PAGE_SIZE = 10;

interface CustomerOrderListProps {
  /** A status code as a string; empty for all. */
  status: string;
  onClose?: () => void;
}

const scrollToTop = (view: HTMLElement | null) => void view?.parentElement?.scrollTo(0, 0);

/**
 * The customer's orders, of which one can be opened in place. Another filter starts at the list's first page, and leaves
 * an open order alone.
 */
export function CustomerOrderList({ status, onClose }: CustomerOrderListProps) {
  const user = useUser();
  const userId = user.data?.id;
  const [{ filter, page }, setView] = useState({ filter: status, page: 1 });
  const setPage = (next: number) => setView({ filter: status, page: next });
  if (filter !== status) setPage(1);
  const [openId, setOpenId] = useState<number>();
  const query = useQuery({
    ...companionQuery<PagedList<CompanionOrder>>(
      ['customer-orders', userId, status, page],
      `/api/orders?role=user&page=${page}&page_size=${PAGE_SIZE}${status && `&status=${status}`}`,
    ),
    enabled: userId !== undefined && openId === undefined,
    refetchInterval: LIST_POLL_MS,
  });
  const { total = 0, list } = query.data ?? {};
  const orders = recordsOf(list);
  const pages = pageCount(total, PAGE_SIZE);
  if (query.data && !query.isFetching && page > pages) setPage(pages);

  if (openId !== undefined) {
    return (
      <div key="order" ref={scrollToTop}>
        <CustomerOrder id={openId} onBack={() => setOpenId(undefined)} />
      </div>
    );
  }
  if (!query.data) {
    const failed = [query, user].find((read) => read.isError && !read.data);
    return failed ? <ReadFailure query={failed} /> : <LoadingState>正在加载订单…</LoadingState>;
  }
  return (
    <div key={page} ref={scrollToTop} className="grid grid-cols-1 gap-4">
      <MessageLine onRetry={query.refetch}>{query.isError && companionError(query.error)}</MessageLine>
      {orders.length === 0 ? (
        <EmptyState
          icon={<OrderIcon />}
          title="还没有陪玩订单"
          hint="挑选合拍的陪玩，预约后可在这里跟进进度。"
          className="py-20"
        >
          {onClose && (
            <Button size="s" onClick={onClose}>
              去找陪玩
            </Button>
          )}
        </EmptyState>
      ) : (
        <ul className="grid grid-cols-1 gap-2.5">
          {orders.map((order) => (
            <OrderRow key={order.id} order={order} onOpen={() => setOpenId(order.id)} />
          ))}
        </ul>
      )}
      {total > 0 && (
        <Pager
          label="订单分页"
          page={page}
          pages={pages}
          summary={` · 共 ${total} 单`}
          disabled={query.isFetching}
          onChange={setPage}
        />
      )}
    </div>
  );
}

function OrderRow({ order, onOpen }: { order: CompanionOrder; onOpen: () => void }) {
  return (
    <li className="flex items-center gap-4 rounded-m bg-raised p-4">
      <ServiceGameIcon game={order.game ?? ''} named={false} className="size-12" />
      <div className="min-w-0 grow">
        <div className="flex items-center gap-2">
          <b className="truncate font-semibold">
            {order.game} · {order.service_type}
          </b>
          <OrderStatusTag status={order.status} />
        </div>
        <p className="text-note text-muted">
          {order.duration} 小时服务 · {localDateTime(order.created_at)}
        </p>
        <p className="text-hint text-faint select-text">订单号 {order.order_no}</p>
      </div>
      <p className="mr-2 shrink-0 text-right">
        <span className="block text-hint text-muted">实付款</span>
        <b className="text-lead font-semibold tabular-nums">¥{money(order.real_pay)}</b>
      </p>
      <Button onClick={onOpen}>查看订单</Button>
    </li>
  );
}
