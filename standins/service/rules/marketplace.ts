// Companions and their orders: the logic shared by the customer's and the companion's operations.
import { Refusal } from '../api.ts';
import { whole } from '../fields.ts';
import type { User, World } from '../world.ts';
import { rewardDeal } from './credit.ts';

/**
 * In milliseconds, to match `Date.now()`. It is both the longest age of a valid heartbeat and the
 * unit of the order deadlines.
 */
const MINUTE = 60_000;

export interface GameProfile {
  game: string;
  rank: string;
  description: string;
  /**
   * A comma-separated list; `addOrder` accepts a booking only if its service equals one of the
   * entries exactly.
   */
  service_type: string;
  price_hour: number;
  price_game: number;
  availability: string;
  region: string;
}

export interface Coach {
  id: number;
  user: User;
  /** 0 under review, 1 approved, 2 rejected. */
  status: number;
  reject_reason: string;
  presence_state: 'accepting' | 'away' | 'resting';
  /** Epoch milliseconds of the last heartbeat. */
  beat_at: number;
  city: string;
  game_profiles: GameProfile[];
  photos: string[];
  voice_intro_key: string;
  voice_intro_duration: number;
  recent_views: number;
}

/**
 * The values are numbers counted from 0, and `orderView` sends them as they are. Inserting or
 * reordering members would change what clients receive for existing states.
 */
export enum OrderStatus {
  PendingPayment,
  PendingAccept,
  Accepted,
  InService,
  PendingConfirm,
  Completed,
  Cancelled,
  Refunded,
}

export interface Quote {
  id: number;
  duration: number;
  total_amount: number;
  real_pay: number;
  note: string;
}

export interface Order {
  id: number;
  customer: User;
  coach: Coach;
  status: OrderStatus;
  game: string;
  service_type: string;
  duration: number;
  total_amount: number;
  /**
   * In cents, as `confirmOrder` passes it on. The platform fee is taken from this amount, not from
   * the total; the view shows the difference between the two as the discount.
   */
  real_pay: number;
  created_at: number;
  payment_started_at: number | null;
  /**
   * Null until `payOrder` sets it; the time to accept runs from here.
   */
  paid_at: number | null;
  start_time: number | null;
  end_time: number | null;
  settled_at: number | null;
  pending_quote: Quote | null;
  cancel_reason: string;
  cancel_note: string;
  review: { score: number; text: string; reply: string; at: number } | null;
  evidence: { id: number; user: User; object_key: string; note: string; created_at: string }[];
}

export interface Withdrawal {
  id: number;
  user: User;
  created_at: string;
  amount: number;
  /** 0 under review, 1 paid out, 2 refused. */
  status: number;
  reject_reason: string;
}

/** The platform keeps a fifth. */
export const FEE_RATE = 0.2;
/**
 * Rounded to a whole cent: 1234 gives 246.8, so the fee is 247.
 */
export const feeOf = (order: Order): number => Math.round(order.real_pay * FEE_RATE);

/**
 * Being approved and set to accepting isn't enough: the last heartbeat must be less than a minute
 * old. A coach whose heartbeats stop therefore drops out without any change to `presence_state`.
 */
export const isAccepting = (coach: Coach): boolean =>
  coach.status === 1 && coach.presence_state === 'accepting' && Date.now() - coach.beat_at < MINUTE;

export function coachAt(world: World, id: unknown): Coach {
  // Finds coaches of any status, including those under review or rejected, so a caller that needs
  // an approved one must check that itself.
  const coach = world.coaches.find((one) => one.id === whole(id));
  if (!coach) throw new Refusal('陪玩不存在', { status: 404 });
  return coach;
}

/** Cancels an order that is unpaid after ten minutes, and refunds one that isn't accepted within three. */
export function expire(order: Order): void {
  // An order changes state only when this is called, so call it before relying on the status. The
  // comparison is strict: at exactly ten minutes the order can still be paid.
  if (order.status === OrderStatus.PendingPayment && Date.now() - order.created_at > 10 * MINUTE) {
    order.status = OrderStatus.Cancelled;
  }
  if (order.status === OrderStatus.PendingAccept && Date.now() > acceptDeadline(order)) {
    order.status = OrderStatus.Refunded;
  }
}

export function tellOfOrder(world: World, user: User, msg_type: string, order: Order, more = {}): void {
  world.push.emit('notice', { to: user.id, data: { msg_type, order_id: order.id, ...more } });
}

export function payOrder(world: World, order: Order): void {
  // Status and payment time must change together. Without `paid_at` the deadline would count from
  // 0, and `expire` would mark the order as refunded at once. The current status isn't checked
  // here, so that is up to the caller.
  Object.assign(order, { status: OrderStatus.PendingAccept, paid_at: Date.now() });
  tellOfOrder(world, order.coach.user, 'notify.new_order', order);
}

export function confirmOrder(world: World, order: Order): void {
  const { id, customer, coach, real_pay } = order;
  // The status isn't checked first, so callers must make sure that the order is due for
  // confirmation. Each call sets a new settlement time and passes both parties to `rewardDeal`.
  Object.assign(order, { status: OrderStatus.Completed, settled_at: Date.now() });
  rewardDeal(world, [customer, coach.user], { source_type: 'order', source_id: id, cents: real_pay });
  tellOfOrder(world, coach.user, 'notify.order_completed', order, { status: 'confirmed' });
}

/**
 * An unpaid order counts from 0, so the result means something only once `paid_at` is set;
 * `expire` asks for it only in the state that follows payment.
 */
const acceptDeadline = (order: Order): number => (order.paid_at ?? 0) + 3 * MINUTE;

const iso = (time: number | null) => (time === null ? null : new Date(time).toISOString());

/**
 * The role decides whose nickname is shown, which is the other party's, and only the coach sees
 * the fee. Order 42 gets the number ZV0000000042.
 */
export function orderView(order: Order, role: 'user' | 'coach') {
  const { id, status, game, service_type, duration, total_amount, real_pay, pending_quote, review, customer, coach } =
    order;
  return {
    id,
    order_no: `ZV${String(id).padStart(10, '0')}`,
    status,
    game,
    service_type,
    duration,
    total_amount,
    discount_amount: total_amount - real_pay,
    real_pay,
    created_at: iso(order.created_at),
    accept_deadline: order.paid_at ? iso(acceptDeadline(order)) : undefined,
    start_time: iso(order.start_time),
    end_time: iso(order.end_time),
    payment_started_at: iso(order.payment_started_at),
    coach_id: coach.id,
    nickname: role === 'coach' ? customer.nickname : coach.user.nickname,
    pending_quote,
    cancel_reason: order.cancel_reason,
    cancel_note: order.cancel_note,
    review_score: review?.score ?? null,
    review_text: review?.text ?? '',
    reviewed_at: iso(review?.at ?? null),
    ...(role === 'coach' && { platform_fee: feeOf(order) }),
    settled_at: iso(order.settled_at),
    settlement_legacy: false,
  };
}

export function addOrder(
  world: World,
  customer: User,
  coach: Coach,
  booked: Pick<Order, 'game' | 'service_type' | 'duration'>,
) {
  const profile = coach.game_profiles.find((one) => one.game === booked.game);
  if (!profile) throw new Refusal('该陪玩不提供这款游戏');
  if (booked.duration < 1 || booked.duration > 8) throw new Refusal('预约时长需为 1–8 小时');
  if (!profile.service_type.split(',').includes(booked.service_type)) throw new Refusal('请选择服务项目');
  // The price per game applies only if the service names games (局) and the profile has such a
  // price; otherwise the hourly price does. At 1500 a game, a duration of 3 costs 4500; with no
  // game price and 4000 an hour it costs 12000.
  const byTheGame = booked.service_type.includes('局') && profile.price_game > 0;
  const total_amount = (byTheGame ? profile.price_game : profile.price_hour) * booked.duration;
  const order: Order = {
    id: world.nextId(),
    customer,
    coach,
    status: OrderStatus.PendingPayment,
    total_amount,
    real_pay: total_amount,
    created_at: Date.now(),
    payment_started_at: null,
    paid_at: null,
    start_time: null,
    end_time: null,
    settled_at: null,
    pending_quote: null,
    cancel_reason: '',
    cancel_note: '',
    review: null,
    evidence: [],
    ...booked,
  };
  // Added at the front, so the list runs from newest to oldest.
  world.orders.unshift(order);
  return order;
}
