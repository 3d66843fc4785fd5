import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { useSettled } from '../../kit/controls/behaviour/settled.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Chips } from '../../kit/controls/chips.tsx';
import { pageCount } from '../../kit/controls/pager.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { OrderIcon } from '../../kit/display/icons.ts';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { recordsOf } from '../../kit/record.ts';
import { companionError, companionQuery, type PagedList } from '../../service/companion/companion.ts';
import { type CompanionOrder, ORDER_STATUSES, OrderStatus } from '../../service/companion/companion-order.ts';
import { refreshQueries } from '../../service/query-client.ts';
import { CoachStepButton } from '../orders/coach-step-button.tsx';
import { useOrderFailure } from '../orders/order-actions.ts';
import { LIST_POLL_MS } from '../orders/order-queries.ts';
import { OrderDetails, OrderLine } from './order-row.tsx';
import { QuickQuoteEditor } from './quick-quote-editor.tsx';
import { Section, WORKSPACE_PAGE_SIZE, WorkspacePager } from './workspace-parts.tsx';

const FILTERS = [
  { value: '', label: '全部' },
  ...ORDER_STATUSES.map((label, code) => ({ value: String(code), label })),
];

interface CompanionOrdersPanelProps {
  /** A status code as a string; empty for all. */
  defaultStatus?: string;
}

export function CompanionOrdersPanel({ defaultStatus = '' }: CompanionOrdersPanelProps) {
  const [{ status, page }, setView] = useState({ status: defaultStatus, page: 1 });
  const [detailsId, setDetailsId] = useState<number>();
  const [quoteId, setQuoteId] = useState<number>();
  const query = useQuery({
    ...companionQuery<PagedList<CompanionOrder>>(
      ['companion-orders', status, page],
      `/api/coach/orders?page=${page}&page_size=${WORKSPACE_PAGE_SIZE}${status && `&status=${status}`}`,
    ),
    refetchInterval: LIST_POLL_MS,
  });
  const { total = 0, list } = query.data ?? {};
  const orders = recordsOf(list);
  // The last order of the last page may have moved on to another status.
  const pages = pageCount(total, WORKSPACE_PAGE_SIZE);
  if (query.data && !query.isFetching && page > pages) setView({ status, page: pages });

  const endQuote = (id: number) => {
    setQuoteId((open) => (open === id ? undefined : open));
    void refreshQueries(['companion-orders']);
  };

  return (
    <Section title="订单管理">
      <Chips
        label="订单状态"
        chips={FILTERS}
        value={status}
        onChange={(value) => setView({ status: value, page: 1 })}
      />
      <MessageLine>{query.isError && companionError(query.error)}</MessageLine>
      {query.isPending && <LoadingState className="h-36">正在读取订单…</LoadingState>}
      {query.data && orders.length === 0 && (
        <EmptyState icon={<OrderIcon />} title="暂无该状态的订单" className="h-36" />
      )}
      {query.data && (
        <OrderRows key={`${status}:${page}`} orders={orders}>
          {(order, moved) => {
            const { id } = order;
            return (
              <li key={id} tabIndex={-1} className="grid grid-cols-1 gap-4 rounded-m bg-raised p-4 outline-none">
                <OrderLine order={order}>
                  <Button
                    look="ghost"
                    aria-expanded={detailsId === id}
                    onClick={() => setDetailsId(detailsId === id ? undefined : id)}
                  >
                    {detailsId === id ? '收起' : '详情'}
                  </Button>
                  {order.status === OrderStatus.PendingPayment && (
                    <Button aria-expanded={quoteId === id} onClick={() => setQuoteId(quoteId === id ? undefined : id)}>
                      快捷改价
                    </Button>
                  )}
                  <CoachStepButton order={order} busyText="处理中…" moved={moved} />
                </OrderLine>
                <StepFailure order={order} />
                {quoteId === id && <QuickQuoteEditor orderId={id} onDone={() => endQuote(id)} />}
                {detailsId === id && <OrderDetails order={order} />}
              </li>
            );
          }}
        </OrderRows>
      )}
      <WorkspacePager page={page} total={total} onChange={(next) => setView({ status, page: next })} />
    </Section>
  );
}

interface OrderRowsProps {
  orders: CompanionOrder[];
  /** `moved` is true for a second after orders have come or gone. With a new filter's `key` none have. */
  children: (order: CompanionOrder, moved: boolean) => ReactNode;
}

function OrderRows({ orders, children }: OrderRowsProps) {
  const settled = useSettled(false, orders.map(({ id }) => id).join());
  return <ul className="grid grid-cols-1 gap-2.5 empty:hidden">{orders.map((order) => children(order, !settled))}</ul>;
}

const StepFailure = ({ order }: { order: CompanionOrder }) => (
  <MessageLine reveal>{useOrderFailure(order)}</MessageLine>
);
