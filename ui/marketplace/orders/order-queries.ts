import { companionQuery } from '../../service/companion/companion.ts';
import { type CompanionOrder, OrderStatus } from '../../service/companion/companion-order.ts';

export type OrderRole = 'user' | 'coach';

export const ORDER_POLL_MS = 4000;
export const LIST_POLL_MS = 15_000;

/** One order for one role. Not cached: a stale status would offer a step or a payment that no longer applies. */
export const orderQuery = (
  id: number,
  role: OrderRole,
  key = role === 'coach' ? 'coach-order-detail' : 'customer-order',
) => ({
  ...companionQuery<CompanionOrder>([key, id], `/api/orders/${id}?role=${role}`),
  refetchInterval: ORDER_POLL_MS,
  gcTime: 0,
});

/** The companion's next step for each status: a POST to the order's path plus `path`. */
export const COACH_ORDER_STEPS: Record<number, CoachOrderStep | undefined> = {
  [OrderStatus.PendingAccept]: { path: 'accept', label: '接受订单', doubt: '订单可能已接受' },
  [OrderStatus.Accepted]: { path: 'start', label: '开始服务', doubt: '服务可能已开始' },
  [OrderStatus.InService]: { path: 'end', label: '结束服务', doubt: '服务可能已结束' },
};

export interface CoachOrderStep {
  path: 'accept' | 'start' | 'end';
  label: string;
  /** What may have happened when the answer is lost. */
  doubt: string;
}
