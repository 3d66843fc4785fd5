import { LoadingState } from '../../kit/display/loading-state.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { companionPost } from '../../service/companion/companion.ts';
import { type CompanionOrder, OrderStatus, takesEvidence } from '../../service/companion/companion-order.ts';
import { refreshQueries } from '../../service/query-client.ts';
import { ActionButton, useAction } from '../parts/action.tsx';
import { ReadFailure } from '../parts/read-failure.tsx';
import { CompanionOrderTimeline } from './companion-order-timeline.tsx';
import { ContactCounterpartButton, EnterOrderVoiceButton } from './order-buttons.tsx';
import { CompanionOrderCountdown, PendingOrderCountdown } from './order-countdowns.tsx';
import { OrderEvidenceSection } from './order-evidence-section.tsx';
import { COACH_ORDER_STEPS } from './order-queries.ts';
import { OrderHeading, OrderSummary } from './order-summary.tsx';
import { useOrder } from './use-order.ts';

/** One order as its companion sees it. */
export function CoachOrderDetail({ id }: { id: number }) {
  const query = useOrder(id, 'coach');
  return (
    <>
      {query.isPending && <LoadingState>正在读取订单…</LoadingState>}
      {query.isError && <ReadFailure query={query} />}
      {/* Hidden rather than unmounted after a failed poll, to keep a note that is being typed. */}
      {query.data && <Detail key={id} order={query.data} hidden={query.isError} />}
    </>
  );
}

function Detail({ order, hidden }: { order: CompanionOrder; hidden: boolean }) {
  const { id, status } = order;
  const action = useAction();
  const step = COACH_ORDER_STEPS[status];
  const advance = async (path: string) => {
    await companionPost(`/api/orders/${id}/${path}`);
    await refreshQueries(
      ['coach-order-detail', id],
      ['companion-orders'],
      ['companion-workspace'],
      ['companion-pending-orders'],
    );
  };
  return (
    <div data-order-detail="true" hidden={hidden} className="grid grid-cols-1 gap-4">
      <OrderHeading order={order} eyebrow="陪玩订单" paid="订单实付" />
      <OrderSummary
        order={order}
        fact={['下单用户', order.nickname || '用户']}
        aside={<PendingOrderCountdown order={order} />}
      />
      <CompanionOrderCountdown order={order} />
      <CompanionOrderTimeline order={order} />
      <div className="flex items-start gap-2.5">
        <EnterOrderVoiceButton orderId={id} status={status} />
        <ContactCounterpartButton orderId={id} />
        {step && (
          <ActionButton
            look="primary"
            action={action}
            busyText="正在处理…"
            onRun={() => advance(step.path)}
            className="ml-auto"
          >
            {step.label}
          </ActionButton>
        )}
      </div>
      <MessageLine>{action.error}</MessageLine>
      <MessageLine tone="info">{status === OrderStatus.PendingConfirm && '服务已结束，等待用户确认完成。'}</MessageLine>
      {takesEvidence(status) && <OrderEvidenceSection orderId={id} status={status} />}
    </div>
  );
}
