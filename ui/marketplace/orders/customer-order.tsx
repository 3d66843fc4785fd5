import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { ArrowLeftIcon } from '../../kit/display/icons.ts';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { type CompanionOrder, OrderStatus } from '../../service/companion/companion-order.ts';
import { ReadFailure } from '../parts/read-failure.tsx';
import { CancelledOrder } from './cancelled-order.tsx';
import { CustomerOrderDetail } from './customer-order-detail.tsx';
import { useOrder } from './use-order.ts';
import { useSlowRead } from './use-slow-read.ts';

interface CustomerOrderProps {
  id: number;
  onBack?: () => void;
  /** Shown at once if its id matches. */
  initialOrder?: CompanionOrder;
  /** Shows the new order after "再次下单". Without it the new one is shown in place. */
  onRepeated?: (order: CompanionOrder) => void;
}

/** One order as its customer sees it. */
export function CustomerOrder(given: CustomerOrderProps) {
  const [repeat, setRepeat] = useState<{ of: number; order: CompanionOrder }>();
  if (repeat && repeat.of !== given.id) setRepeat(undefined);
  const id = repeat?.order.id ?? given.id;
  return (
    <ShownOrder
      key={id}
      id={id}
      onBack={given.onBack}
      initialOrder={repeat?.order ?? given.initialOrder}
      onRepeated={given.onRepeated ?? ((order) => setRepeat({ of: given.id, order }))}
    />
  );
}

interface ShownOrderProps extends CustomerOrderProps {
  onRepeated: (order: CompanionOrder) => void;
}

function ShownOrder({ id, onBack, initialOrder, onRepeated }: ShownOrderProps) {
  const query = useOrder(id, 'user', initialOrder);
  const checking = useSlowRead(['customer-order', id]);
  const { data: order } = query;
  const outOfDate = query.isError && (
    <MessageLine tone="warning" onRetry={query.refetch}>
      订单状态暂未同步，当前展示上次订单信息。
    </MessageLine>
  );
  if (order?.status === OrderStatus.Cancelled)
    return <CancelledOrder order={order} notice={outOfDate} onBack={onBack} />;
  return (
    <div
      data-order-detail={order && order.status !== OrderStatus.PendingPayment ? 'true' : undefined}
      tabIndex={-1}
      className="@container grid grid-cols-1 gap-4 outline-none"
    >
      {onBack && (
        <Button look="ghost" size="s" ignoreDoubleClick onClick={onBack} className="-my-1.5 -ml-3 w-fit">
          <ArrowLeftIcon />
          返回订单列表
        </Button>
      )}
      {order ? (
        <CustomerOrderDetail
          order={order}
          notice={outOfDate}
          checking={checking}
          onRefresh={query.refetch}
          onRepeated={onRepeated}
        />
      ) : query.isError ? (
        <ReadFailure query={query} />
      ) : (
        <LoadingState>正在读取订单…</LoadingState>
      )}
    </div>
  );
}
