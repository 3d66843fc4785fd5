/*
 * Draws an order's progress as a row of steps, each with a dot and, after the first, a line back
 * to its predecessor. The order is reduced to the index it has reached and the mark for that
 * index, and the other marks follow from their position.
 */
import { CheckIcon, CloseIcon } from '../../kit/display/icons.ts';
import {
  type CompanionOrder,
  isOrderCancelled,
  ORDER_TIMELINE_STEPS,
  OrderStatus,
  orderTimelineStep,
} from '../../service/companion/companion-order.ts';

/**
 * Keyed by mark, so a new mark needs an entry here to get its dot.
 */
const dots = {
  done: 'bg-accent text-on-accent',
  current: 'border-5 border-accent bg-window ring-4 ring-accent-soft',
  cancelled: 'bg-danger-fill text-white',
  ahead: 'border-2 border-hover',
};

export function CompanionOrderTimeline({ order }: { order: CompanionOrder }) {
  const reached = orderTimelineStep(order);
  // A completed order gets a tick on its last reached step instead of the open ring, and a
  // cancelled one a cross at the step where it stopped.
  const here = order.status === OrderStatus.Completed ? 'done' : isOrderCancelled(order) ? 'cancelled' : 'current';
  return (
    <ol aria-label="订单状态时间线" className="flex py-2">
      {ORDER_TIMELINE_STEPS.map((step, index) => {
        // With reached at 2, steps 0 and 1 are done, step 2 takes the mark from here, and later
        // ones are ahead. The connecting line is coloured by the step it leads to.
        const mark = index < reached ? 'done' : index === reached ? here : 'ahead';
        return (
          <li
            key={step}
            data-mark={mark}
            aria-current={mark === 'current' || mark === 'cancelled' ? 'step' : undefined}
            className={`relative grid flex-1 justify-items-center gap-2 text-hint ${mark === 'ahead' ? 'text-faint' : ''}`}
          >
            {index > 0 && (
              <span
                className={`absolute top-2 right-[calc(50%+16px)] left-[calc(16px-50%)] h-0.5 rounded-full ${mark === 'ahead' ? 'bg-hover' : 'bg-accent'}`}
              />
            )}
            <span className={`grid size-4.5 place-items-center rounded-full ${dots[mark]}`}>
              {mark === 'done' && <CheckIcon className="size-3" strokeWidth={3} />}
              {mark === 'cancelled' && <CloseIcon className="size-3" strokeWidth={3} />}
            </span>
            {step}
          </li>
        );
      })}
    </ol>
  );
}
