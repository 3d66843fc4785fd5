/*
 * Renders one companion order in two forms: a one-line row for the list and an expanded panel with
 * its details. Both take the order as a prop and keep no state, so what they show follows the
 * order they are given. The row leaves its buttons to the caller, while the panel brings its own
 * voice, contact and evidence parts and picks its settlement sentence through `settlementLine`.
 */
import type { ReactNode } from 'react';
import { money } from '../../service/companion/companion.ts';
import { type CompanionOrder, OrderStatus, takesEvidence } from '../../service/companion/companion-order.ts';
import { CompanionOrderTimeline } from '../orders/companion-order-timeline.tsx';
import { ContactCounterpartButton, EnterOrderVoiceButton } from '../orders/order-buttons.tsx';
import { CompanionOrderCountdown, PendingOrderCountdown } from '../orders/order-countdowns.tsx';
import { OrderEvidenceSection } from '../orders/order-evidence-section.tsx';
import { OrderStatusTag } from '../orders/order-status.tsx';
import { localDateTime } from '../parts/local-time.ts';
import { ServiceGameIcon } from '../parts/service-game-icon.tsx';

/** An order in the companion's list; its children are its buttons. */
export function OrderLine({ order, children }: { order: CompanionOrder; children: ReactNode }) {
  return (
    <div className="flex items-center gap-4">
      <ServiceGameIcon game={order.game ?? ''} named={false} className="size-11" />
      <div className="min-w-0 grow">
        <div className="flex items-center gap-2">
          <b className="truncate font-semibold">
            {order.nickname || '用户'} · {order.game}
          </b>
          <OrderStatusTag status={order.status} />
        </div>
        <p className="truncate text-note text-muted">
          {order.service_type} · {order.duration} 小时 · {localDateTime(order.created_at)}
        </p>
      </div>
      <PendingOrderCountdown order={order} />
      <b className="text-lead font-semibold tabular-nums">¥{money(order.real_pay)}</b>
      <div className="flex w-43 shrink-0 justify-end gap-2">{children}</div>
    </div>
  );
}

/**
 * The first matching case wins: a settled order shows its figures even if it is also marked
 * legacy, and the status counts only when neither is set. With `real_pay` 10000 and `platform_fee`
 * 1500, the income passed to `money` is 8500. The defaults stand in for undefined amounts, not for
 * null.
 */
function settlementLine({ settled_at, settlement_legacy, status, real_pay = 0, platform_fee = 0 }: CompanionOrder) {
  if (settled_at) return `平台服务费 ¥${money(platform_fee)} · 实际入账 ¥${money(real_pay - platform_fee)}`;
  if (settlement_legacy) return '历史订单结算待平台核对';
  return status === OrderStatus.Completed ? '已完成，等待结算入账' : '用户确认完成后结算';
}

export function OrderDetails({ order }: { order: CompanionOrder }) {
  // `review_score` goes through `Boolean` below because React would print a bare 0; a score of 0
  // or none leaves the review out altogether. Missing start and end times each get their own
  // wording.
  const { id, status, start_time, end_time, review_score } = order;
  return (
    <div className="grid grid-cols-1 gap-4 rounded-s bg-page p-4">
      <div className="flex items-start gap-2.5">
        <EnterOrderVoiceButton orderId={id} status={status} />
        <ContactCounterpartButton orderId={id} />
      </div>
      <CompanionOrderCountdown order={order} />
      <CompanionOrderTimeline order={order} />
      {takesEvidence(status) && <OrderEvidenceSection orderId={id} status={status} />}
      <div className="grid gap-1 text-note wrap-anywhere text-muted select-text">
        <p className="text-text">{order.order_no}</p>
        <p>
          原价 ¥{money(order.total_amount)} · 优惠 ¥{money(order.discount_amount)} · 实付 ¥{money(order.real_pay)}
        </p>
        <p>{settlementLine(order)}</p>
        <p>
          开始：{start_time ? localDateTime(start_time) : '未开始'} · 结束：
          {end_time ? localDateTime(end_time) : '未结束'}
        </p>
        {Boolean(review_score) && (
          <p>
            评价 {review_score} 星：{order.review_text || '未填写文字'}
          </p>
        )}
      </div>
    </div>
  );
}
