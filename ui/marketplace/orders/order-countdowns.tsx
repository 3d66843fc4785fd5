import { useEffect, useState } from 'react';
import { ClockIcon } from '../../kit/display/icons.ts';
import { useNow } from '../../kit/hooks/use-now.ts';
import {
  type CompanionOrder,
  formatOrderAcceptRemaining,
  formatOrderRemaining,
  notifyPendingCompanionOrder,
  ORDER_END_WARNING_MS,
  OrderStatus,
  orderAcceptRemaining,
  orderServiceRemaining,
  warnOfServiceEnd,
} from '../../service/companion/companion-order.ts';

interface CountdownProps {
  order: CompanionOrder;
}

/** The booked time that is left, while the service runs. */
export function CompanionOrderCountdown({ order }: CountdownProps) {
  return order.status === OrderStatus.InService && order.start_time ? <ServiceCountdown order={order} /> : null;
}

function ServiceCountdown({ order }: CountdownProps) {
  // Recompute on focus: timers are throttled in a background window.
  const [focusedAt, setFocusedAt] = useState(0);
  useEffect(() => {
    const sample = () => setFocusedAt(Date.now());
    window.addEventListener('focus', sample);
    return () => window.removeEventListener('focus', sample);
  }, []);
  const now = Math.max(useNow(1000), focusedAt);
  useEffect(() => warnOfServiceEnd(order, now), [order, now]);

  const remaining = orderServiceRemaining(order, now);
  if (remaining === undefined) return null;
  const ending = remaining <= ORDER_END_WARNING_MS;
  return (
    <div
      className={`flex items-center gap-3 rounded-m px-5 py-3 ${ending ? 'bg-warning/12 text-warning' : 'bg-raised'}`}
    >
      <ClockIcon className={ending ? '' : 'text-accent'} />
      <div className="grow">
        剩余服务时长
        {ending && (
          <p role="status" className="text-note">
            {remaining > 0 ? '服务即将结束，请提前沟通后续安排。' : '预定时长已到，等待陪玩结束服务。'}
          </p>
        )}
      </div>
      <span role="timer" aria-label="剩余服务时长" className="text-hero font-semibold tabular-nums">
        {formatOrderRemaining(remaining)}
      </span>
    </div>
  );
}

/** The time left to accept; it also raises the companion's alert. */
export function PendingOrderCountdown({ order }: CountdownProps) {
  return order.status === OrderStatus.PendingAccept ? <AcceptCountdown order={order} /> : null;
}

function AcceptCountdown({ order }: CountdownProps) {
  const remaining = orderAcceptRemaining(order, useNow(1000));
  useEffect(() => notifyPendingCompanionOrder(order));
  if (!remaining) return null;
  return (
    <span
      role="status"
      aria-label="待接单倒计时"
      className="inline-flex h-7 w-fit shrink-0 items-center gap-1.5 rounded-full bg-warning/15 px-3 text-note font-medium text-warning tabular-nums"
    >
      <ClockIcon className="size-4" />
      待接单 · {formatOrderAcceptRemaining(remaining)}
    </span>
  );
}
