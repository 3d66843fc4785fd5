import type { ReactNode } from 'react';
import { money } from '../../service/companion/companion.ts';
import { type CompanionOrder, orderStatusLabel } from '../../service/companion/companion-order.ts';
import { Facts } from '../parts/facts.tsx';
import { localDateTime } from '../parts/local-time.ts';
import { ServiceGameIcon } from '../parts/service-game-icon.tsx';

/** The order's status and the amount paid. */
export function OrderHeading({ order, eyebrow, paid }: { order: CompanionOrder; eyebrow: string; paid: string }) {
  return (
    <header className="flex items-end justify-between gap-4">
      <div>
        <p className="text-hint text-muted">{eyebrow}</p>
        <h3 className="text-hero font-bold">{orderStatusLabel(order.status)}</h3>
      </div>
      <p className="text-right">
        <span className="block text-hint text-muted">{paid}</span>
        <b className="text-hero font-semibold tabular-nums">¥{money(order.real_pay)}</b>
      </p>
    </header>
  );
}

interface OrderSummaryProps {
  order: CompanionOrder;
  /** An extra row after the order's number and time. */
  fact: [name: string, value: ReactNode];
  aside?: ReactNode;
}

/** The summary of the booked service. */
export function OrderSummary({ order, fact, aside }: OrderSummaryProps) {
  return (
    <section className="rounded-m bg-raised p-5">
      <div className="flex items-center gap-3">
        <ServiceGameIcon game={order.game ?? ''} named={false} className="size-11" />
        <div className="min-w-0 grow">
          <b className="block truncate text-lead font-semibold">{order.game}</b>
          <p className="truncate text-note text-muted">
            {order.service_type} · {order.duration} 小时
          </p>
        </div>
        {aside}
      </div>
      <Facts
        rows={[['订单编号', order.order_no], ['下单时间', localDateTime(order.created_at)], fact]}
        className="mt-4 border-t border-line pt-4"
      />
    </section>
  );
}
