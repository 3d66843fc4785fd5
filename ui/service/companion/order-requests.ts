/** Booking and cancelling. These requests are never retried: one without a response may still have arrived. */
import { positiveId } from '../../kit/positive-id.ts';
import { companionPost } from './companion.ts';
import { type CompanionOrder, OrderStatus, orderCancelReasonLabel } from './companion-order.ts';
import type { BookingSelection, CompanionPerson } from './companion-person.ts';

type Booking = Pick<CompanionOrder, 'coach_id' | 'game' | 'service_type' | 'duration'>;

async function book(booking: Booking, earlierId?: number): Promise<CompanionOrder> {
  const order = await companionPost<CompanionOrder | null>('/api/orders', booking);
  if (!order?.id || order.id === earlierId) throw new Error('未能生成新订单，请重试');
  return order;
}

export async function createCompanionOrder(
  { id }: Pick<CompanionPerson, 'id'>,
  { game, service, hours }: BookingSelection,
): Promise<CompanionOrder> {
  if (!id) throw new Error('陪玩信息无效，请刷新后重试');
  return book({ coach_id: id, game, service_type: service, duration: hours });
}

/** The same booking again, at the companion's current price. */
export async function createRepeatOrder(order: CompanionOrder): Promise<CompanionOrder> {
  if (order.status !== OrderStatus.Completed) throw new Error('完成订单后才可以再次下单');
  const { coach_id, game, service_type, duration } = order;
  return book({ coach_id, game, service_type, duration }, order.id);
}

export async function cancelCompanionOrder(id: number, reason: string, note: string): Promise<void> {
  if (!positiveId(id)) throw new Error('订单不存在');
  if (!orderCancelReasonLabel(reason)) throw new Error('请选择取消原因');
  if ([...note.trim()].length > 200) throw new Error('原因说明最多200字');
  await companionPost(`/api/orders/${id}/cancel`, { reason, note: reason === 'other' ? note.trim() : '' });
}
