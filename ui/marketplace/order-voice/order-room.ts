/** The voice room of an order, and its service clock. */
import { companionErrorCode, companionRead } from '../../service/companion/companion.ts';
import {
  type CompanionOrder,
  formatOrderRemaining,
  HOUR,
  OrderStatus,
  orderServiceRemaining,
  orderStatusLabel,
} from '../../service/companion/companion-order.ts';
import type { OrderRole } from '../orders/order-queries.ts';

export interface OrderRoom {
  room_id: string;
  room_name?: string;
  order_id: number;
}

/**
 * The order together with the role under which it could be read.
 */
export interface ViewerOrder {
  order: CompanionOrder;
  role: OrderRole;
}

const NO_SUCH_ORDER = 40004;
const NO_SUCH_ROOM = 50004;

/**
 * Either code counts, whether the order or its room is what can't be found; other codes give
 * `false`.
 */
export const isRoomGone = (error: unknown): boolean =>
  [NO_SUCH_ORDER, NO_SUCH_ROOM].some((code) => code === companionErrorCode(error));

/** The link doesn't include the viewer's role, so try both: the service denies the order to the wrong one. */
export async function loadOrderForViewer(id: number, signal?: AbortSignal): Promise<ViewerOrder> {
  const readAs = async (role: OrderRole) => ({
    order: await companionRead<CompanionOrder>(`/api/orders/${id}?role=${role}`, signal),
    role,
  });
  try {
    return await readAs('user');
  } catch (error) {
    // Just this code leads to the second attempt; any other failure is passed on without trying
    // the other role.
    if (companionErrorCode(error) !== NO_SUCH_ORDER) throw error;
    // If this read fails too, its error is the one the caller gets.
    return readAs('coach');
  }
}

/**
 * Takes `now` as a parameter, so the result can be tested at a fixed time. An undefined remainder
 * means that no clock runs, while 0 means that the booked time is over; the two mustn't be merged.
 */
export function serviceClock(order: CompanionOrder | undefined, now: number) {
  const remaining = order && orderServiceRemaining(order, now);
  // Without an order the clock shows the text for waiting.
  const status = order?.status ?? OrderStatus.Accepted;
  if (remaining === undefined) {
    const waiting = status === OrderStatus.InService ? '剩余服务时间' : '等待开始服务';
    // The comparison relies on the numeric order of the statuses: from `PendingConfirm` on, the
    // status's own label is used.
    const label = status >= OrderStatus.PendingConfirm ? orderStatusLabel(status) : waiting;
    return { label, value: '— — : — —', percent: 0, caption: '等待陪玩开始服务后计时，语音可提前沟通', expired: false };
  }
  const booked = (order?.duration ?? 0) * HOUR;
  // With 2 hours booked and 30 minutes left, 90 minutes are served: 90 / 120 gives 75%.
  const served = booked - remaining;
  const expired = remaining === 0;
  return {
    label: expired ? '约定时长已到' : '剩余服务时间',
    value: formatOrderRemaining(remaining),
    percent: (served / booked) * 100,
    caption: expired
      ? '服务仍在进行，结束后请前往订单确认完成'
      : `已服务 ${formatOrderRemaining(served)} · 按订单开始时间计时`,
    expired,
  };
}
