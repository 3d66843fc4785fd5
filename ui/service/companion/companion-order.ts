/** A booking of paid play: its record, statuses and deadlines. The service makes every change of status. */

import { clamp } from '../../kit/clamp.ts';
import { clockText } from '../../kit/display/time-text.ts';
import { playSound } from '../preferences/sound.ts';
import { toast } from '../window/toast-store.ts';

export const OrderStatus = {
  PendingPayment: 0,
  PendingAccept: 1,
  Accepted: 2,
  InService: 3,
  PendingConfirm: 4,
  Completed: 5,
  Cancelled: 6,
  Refunded: 7,
} as const;

/** Labels, indexed by status. */
export const ORDER_STATUSES = ['待支付', '待接单', '已接单', '服务中', '待确认完成', '已完成', '已取消', '已退款'];

export const orderStatusLabel = (status: number): string => ORDER_STATUSES[status] ?? '未知状态';

/** Another price that the companion proposes for an unpaid order. */
export interface OrderQuote {
  id: number;
  duration: number;
  total_amount: number;
  real_pay: number;
  note?: string;
}

/** As the service sends it; money in cents, times as ISO texts. */
export interface CompanionOrder {
  id: number;
  status: number;
  order_no?: string;
  game?: string;
  service_type?: string;
  /** Hours. */
  duration?: number;
  total_amount?: number;
  discount_amount?: number;
  real_pay?: number;
  created_at?: string;
  accept_deadline?: string;
  start_time?: string;
  end_time?: string;
  /** When payment started; the price is fixed from then on. */
  payment_started_at?: string;
  coach_id?: number;
  /** In the companion's view, the customer's nickname. */
  nickname?: string;
  pending_quote?: OrderQuote;
  cancel_reason?: string;
  cancel_note?: string;
  review_score?: number;
  review_text?: string;
  reviewed_at?: string;
  platform_fee?: number;
  settled_at?: string;
  /** An older order whose settlement the platform checks by hand. */
  settlement_legacy?: boolean;
}

const ACCEPTANCE = 180_000;
const PAYMENT_WINDOW = 600_000;
export const HOUR = 3_600_000;
export const ORDER_END_WARNING_MS = 300_000;

/** The time left until the deadline, at most `span`; undefined without a deadline. */
const remaining = (deadline: number, span: number, now: number) =>
  Number.isNaN(deadline) ? undefined : clamp(deadline - now, 0, span);

/** Milliseconds left to pay the order. */
export const orderPaymentRemaining = ({ created_at = '' }: CompanionOrder, now: number): number | undefined =>
  remaining(Date.parse(created_at) + PAYMENT_WINDOW, PAYMENT_WINDOW, now);

/** Milliseconds left to accept the order; undefined unless it awaits acceptance. */
export const orderAcceptRemaining = ({ status, accept_deadline = '' }: CompanionOrder, now: number) =>
  status === OrderStatus.PendingAccept ? remaining(Date.parse(accept_deadline), ACCEPTANCE, now) : undefined;

/** Milliseconds left of the booked time; undefined unless the order is in service. */
export function orderServiceRemaining({ status, start_time = '', duration = 0 }: CompanionOrder, now: number) {
  if (status !== OrderStatus.InService || !Number.isFinite(duration) || duration <= 0) return undefined;
  return remaining(Date.parse(start_time) + duration * HOUR, duration * HOUR, now);
}

const secondsOf = (ms: number) => Math.max(0, Math.ceil(ms / 1000));

/** `02:05`; rounds up to whole seconds. */
export const formatOrderAcceptRemaining = (ms: number): string => clockText(secondsOf(ms) / 60, secondsOf(ms) % 60);

/** `01:02:05` */
export function formatOrderRemaining(ms: number): string {
  const seconds = secondsOf(ms);
  return clockText(seconds / 3600, (seconds / 60) % 60, seconds % 60);
}

const announced = new Set<number>();

/** Notifies the companion of a pending order, once per order. */
export function notifyPendingCompanionOrder(order: CompanionOrder): void {
  if (!orderAcceptRemaining(order, Date.now()) || announced.has(order.id)) return;
  announced.add(order.id);
  playSound('message-received');
  toast('info', '有新的陪玩订单待接单，请在 3 分钟内处理。', 6000);
}

const warned = new Set<string>();

/** Warns that a service is about to end, once for each order and start. */
export function warnOfServiceEnd(order: CompanionOrder, now: number): void {
  const left = orderServiceRemaining(order, now);
  const key = `${order.id}:${order.start_time}`;
  if (!left || left > ORDER_END_WARNING_MS || warned.has(key)) return;
  warned.add(key);
  const { game = '', service_type = '' } = order;
  toast('info', `${game} · ${service_type} 服务将在 ${Math.ceil(left / 60_000)} 分钟内结束，请安排好本局进度。`, 8000);
}

export const ORDER_TIMELINE_STEPS = ['已下单', '已支付', '已接单', '服务中', '已结束', '已确认', '已评价'];

/** The index of the step that the order has reached; for a cancelled one, how far it got. */
export function orderTimelineStep(order: CompanionOrder): number {
  const { status } = order;
  if (status === OrderStatus.Completed) return order.reviewed_at || order.review_score ? 6 : 5;
  if (isOrderCancelled(order)) return order.end_time ? 4 : order.start_time ? 3 : 0;
  return status >= 0 && status <= OrderStatus.PendingConfirm ? status : 0;
}

export const isOrderCancelled = ({ status }: CompanionOrder): boolean =>
  status === OrderStatus.Cancelled || status === OrderStatus.Refunded;

/** Whether both sides can see and add evidence. */
export const takesEvidence = (status: number): boolean =>
  status === OrderStatus.PendingConfirm || status === OrderStatus.Completed;

export const ORDER_CANCEL_REASONS = [
  { value: 'changed_mind', label: '不想要了' },
  { value: 'coach_too_slow', label: '陪玩太慢' },
  { value: 'other', label: '其他' },
];

export const orderCancelReasonLabel = (reason: string | undefined): string =>
  ORDER_CANCEL_REASONS.find(({ value }) => value === reason)?.label ?? '';

export const EVIDENCE_TYPES = ['image/jpeg', 'image/png', 'image/webp'];

export function validateOrderEvidenceFile({ type, size }: Pick<File, 'type' | 'size'>): void {
  if (!EVIDENCE_TYPES.includes(type.toLowerCase())) throw new Error('请选择 JPG、PNG 或 WebP 图片');
  if (size < 1 || size > 10 * 2 ** 20) throw new Error('凭证图片不能超过 10MB');
}
