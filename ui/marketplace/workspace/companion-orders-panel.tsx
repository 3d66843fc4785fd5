import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Chips } from '../../kit/controls/chips.tsx';
import { pageCount } from '../../kit/controls/pager.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { OrderIcon } from '../../kit/display/icons.ts';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { recordsOf } from '../../kit/record.ts';
import { toggled } from '../../kit/toggled.ts';
import { companionError, companionPost, companionQuery, type PagedList } from '../../service/companion/companion.ts';
import { type CompanionOrder, ORDER_STATUSES, OrderStatus } from '../../service/companion/companion-order.ts';
import { refreshQueries } from '../../service/query-client.ts';
import { COACH_ORDER_STEPS, LIST_POLL_MS } from '../orders/order-queries.ts';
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
  onChanged: () => Promise<void>;
}

export function CompanionOrdersPanel({ defaultStatus = '', onChanged }: CompanionOrdersPanelProps) {
  const [{ status, page }, setView] = useState({ status: defaultStatus, page: 1 });
  const [running, setRunning] = useState<ReadonlySet<number>>(new Set());
  const [message, setMessage] = useState('');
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

  const advance = async (id: number, path: string) => {
    setRunning((ids) => toggled(ids, id));
    setMessage('');
    try {
      await companionPost(`/api/orders/${id}/${path}`);
      await Promise.all([refreshQueries(['companion-pending-orders']), onChanged()]);
    } catch (failure) {
      setMessage(companionError(failure));
    }
    setRunning((ids) => toggled(ids, id));
  };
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
      <MessageLine reveal={Boolean(message)}>{message || (query.isError && companionError(query.error))}</MessageLine>
      {query.isPending && <LoadingState className="h-36">正在读取订单…</LoadingState>}
      {query.data && orders.length === 0 && (
        <EmptyState icon={<OrderIcon />} title="暂无该状态的订单" className="h-36" />
      )}
      <ul className="grid grid-cols-1 gap-2.5 empty:hidden">
        {orders.map((order) => {
          const { id } = order;
          const step = COACH_ORDER_STEPS[order.status];
          return (
            <li key={id} className="grid grid-cols-1 gap-4 rounded-m bg-raised p-4">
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
                {step && (
                  <Button
                    look="primary"
                    ignoreDoubleClick
                    busy={running.has(id)}
                    onClick={() => advance(id, step.path)}
                  >
                    {running.has(id) ? '处理中…' : step.label}
                  </Button>
                )}
              </OrderLine>
              {quoteId === id && <QuickQuoteEditor orderId={id} onDone={() => endQuote(id)} />}
              {detailsId === id && <OrderDetails order={order} />}
            </li>
          );
        })}
      </ul>
      <WorkspacePager page={page} total={total} onChange={(next) => setView({ status, page: next })} />
    </Section>
  );
}
