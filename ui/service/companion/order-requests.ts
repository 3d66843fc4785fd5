/** Booking a companion. */
import { singleFlight } from '../../kit/flow.ts';
import { addOnce, UnclearOutcome } from '../send-once.ts';
import { companionPost, companionRows } from './companion.ts';
import { type CompanionOrder, OrderStatus } from './companion-order.ts';
import type { BookingSelection, CompanionPerson } from './companion-person.ts';

type Booking = Pick<CompanionOrder, 'coach_id' | 'game' | 'service_type' | 'duration'>;
/** Receives an order that shows up only after its booking was reported as unclear. */
type OnLateOrder = (order: CompanionOrder) => void;

/** Booking the same again while the first request still runs, from a reopened dialog, yields the same order. */
const send = singleFlight(async (booked: string): Promise<CompanionOrder> => {
  const booking: Booking = JSON.parse(booked);
  return addOnce<CompanionOrder, CompanionOrder>({
    async send() {
      const answer = await companionPost<CompanionOrder | null>('/api/orders', booking);
      if (!answer?.id) throw new Error();
      return answer;
    },
    readList: (signal) =>
      companionRows<CompanionOrder>(
        `/api/orders?role=user&status=${OrderStatus.PendingPayment}&page=1&page_size=10`,
        signal,
      ),
    like: booking,
    unclear: '未能确认下单结果，订单可能已生成，请先查看“我的订单”',
  });
});

async function book(booking: Booking, onLate: OnLateOrder): Promise<CompanionOrder> {
  try {
    return await send(JSON.stringify(booking));
  } catch (failure) {
    if (failure instanceof UnclearOutcome) failure.onLate = (order) => onLate(order as CompanionOrder);
    throw failure;
  }
}

export async function createCompanionOrder(
  { id }: Pick<CompanionPerson, 'id'>,
  { game, service, hours }: BookingSelection,
  onLate: OnLateOrder,
): Promise<CompanionOrder> {
  if (!id) throw new Error('陪玩信息无效，请刷新后重试');
  return book({ coach_id: id, game, service_type: service, duration: hours }, onLate);
}

/** The same booking again, at the companion's current price. */
export async function createRepeatOrder(order: CompanionOrder, onLate: OnLateOrder): Promise<CompanionOrder> {
  if (order.status !== OrderStatus.Completed) throw new Error('完成订单后才可以再次下单');
  const { coach_id, game, service_type, duration } = order;
  const again = await book({ coach_id, game, service_type, duration }, onLate);
  if (again.id === order.id) throw new Error('未能生成新订单，请重试');
  return again;
}
