/*
 * Shows the service clock of an order as a value, a progress bar and a caption. serviceClock
 * derives all of them from the order and the current time, and its expired flag switches the text
 * and the bar to warning colours together.
 */
import { ProgressBar } from '../../kit/display/progress-bar.tsx';
import { useNow } from '../../kit/hooks/use-now.ts';
import { type CompanionOrder, OrderStatus } from '../../service/companion/companion-order.ts';
import { serviceClock } from './order-room.ts';

export function ServiceTime({ order }: { order: CompanionOrder | undefined }) {
  // A one-second interval is requested only for an order in service that has a start time, as only
  // then is there a running clock to redraw.
  const now = useNow(order?.status === OrderStatus.InService && order.start_time ? 1000 : undefined);
  const { label, value, percent, caption, expired } = serviceClock(order, now);
  return (
    <section aria-label="服务计时" data-expired={expired} className="rounded-m bg-raised px-5 py-3">
      <p className={`flex items-center justify-between ${expired ? 'text-warning' : ''}`}>
        {label}
        <b className="text-hero font-semibold tabular-nums">{value}</b>
      </p>
      <ProgressBar
        label="服务进度"
        percent={percent}
        tone={expired ? 'warning' : 'accent'}
        className="my-2 *:transition-none"
      />
      <p className="text-hint text-muted tabular-nums">{caption}</p>
    </section>
  );
}
