/*
 * Reads one order in the coach role and lays out its heading, countdowns, timeline, actions and
 * evidence. CoachOrderDetail owns the query and chooses between loading, failure and content,
 * while Detail derives its sections from the order it is given. A new poll result thus reaches the
 * children as a new order prop, without remounting them.
 */
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { type CompanionOrder, OrderStatus, takesEvidence } from '../../service/companion/companion-order.ts';
import { ReadFailure } from '../parts/read-failure.tsx';
import { CoachStepButton } from './coach-step-button.tsx';
import { CompanionOrderTimeline } from './companion-order-timeline.tsx';
import { useOrderFailure } from './order-actions.ts';
import { ContactCounterpartButton, EnterOrderVoiceButton } from './order-buttons.tsx';
import { CompanionOrderCountdown, PendingOrderCountdown } from './order-countdowns.tsx';
import { OrderEvidenceSection } from './order-evidence-section.tsx';
import { OrderHeading, OrderSummary } from './order-summary.tsx';
import { useOrder } from './use-order.ts';

/** One order as its companion sees it. */
export function CoachOrderDetail({ id }: { id: number }) {
  // After a failed refetch the query can hold an error and the previous data at once, so the
  // failure and the hidden detail are rendered together.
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

/**
 * The caller keys this by order id: moving to another order starts with fresh state, so a typed
 * note can't carry over, while hiding keeps it.
 */
function Detail({ order, hidden }: { order: CompanionOrder; hidden: boolean }) {
  // The status gates the lower sections: the waiting message appears only in PendingConfirm, and
  // the evidence section is mounted only while takesEvidence accepts the status.
  const { id, status } = order;
  const error = useOrderFailure(order);
  return (
    <div data-order-detail="true" hidden={hidden} tabIndex={-1} className="grid grid-cols-1 gap-4 outline-none">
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
        <CoachStepButton order={order} busyText="正在处理…" className="ml-auto" />
      </div>
      <MessageLine>{error}</MessageLine>
      <MessageLine tone="info">{status === OrderStatus.PendingConfirm && '服务已结束，等待用户确认完成。'}</MessageLine>
      {takesEvidence(status) && <OrderEvidenceSection orderId={id} status={status} />}
    </div>
  );
}
