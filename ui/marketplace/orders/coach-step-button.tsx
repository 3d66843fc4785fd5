import { useSettled } from '../../kit/controls/behaviour/settled.ts';
import { Button } from '../../kit/controls/button.tsx';
import { type CompanionOrder, isOrderCancelled } from '../../service/companion/companion-order.ts';
import { refreshQueries } from '../../service/query-client.ts';
import { handOnFocus } from '../parts/hand-on-focus.ts';
import { refreshCompanionWorkspace } from '../workspace/coach-dashboard.ts';
import { runOrderAction, sendOrderStep, useRunningAction } from './order-actions.ts';
import { COACH_ORDER_STEPS } from './order-queries.ts';

interface CoachStepButtonProps {
  order: CompanionOrder;
  busyText: string;
  /** In a list whose rows have just moved: the press may have been meant for another order. */
  moved?: boolean;
  className?: string;
}

/** The companion's next step, if the order's status has one. */
export function CoachStepButton({ order, busyText, moved, className }: CoachStepButtonProps) {
  const { id, status } = order;
  const busy = useRunningAction(id) !== undefined;
  const step = COACH_ORDER_STEPS[status];
  const settled = useSettled(busy, step?.path);
  if (!step) return null;
  const { path, label, doubt } = step;
  const advance = async () => {
    await sendOrderStep(order, 'coach', {
      path,
      doubt,
      isDone: (now) => now.status > status && !isOrderCancelled(now),
    });
    await Promise.all([
      refreshQueries(['coach-order-detail', id], ['companion-pending-orders']),
      refreshCompanionWorkspace(),
    ]);
  };
  return (
    <Button
      // The next step gets a new button, so that it doesn't inherit the focus.
      key={path}
      ref={handOnFocus}
      look="primary"
      ignoreDoubleClick
      busy={!settled || moved}
      onClick={() => void runOrderAction(order, 'coach', path, advance)}
      className={className}
    >
      {busy ? busyText : label}
    </Button>
  );
}
