// Simulation for trying the companion side alone: the platform approves you, and seeded customers book you.
import { group } from '../../api.ts';
import {
  addOrder,
  type Coach,
  confirmOrder,
  expire,
  isAccepting,
  type Order,
  OrderStatus,
  payOrder,
} from '../../rules/marketplace.ts';
import { decideApplication } from '../../rules/operators.ts';
import { named } from '../../rules/people.ts';

/** The customers book in turn. The haggler requests no payment code, so that the price stays open for a quote. */
const CUSTOMERS = [
  { name: '七喜', haggles: false, score: 5, text: '很有耐心，下次还找你' },
  { name: '老猫', haggles: true, score: 4, text: '价格好商量，打得也稳' },
  { name: '青柠', haggles: false, score: 5, text: '' },
];

const PATIENCE_SECONDS = 120;

interface Visit {
  customer: (typeof CUSTOMERS)[number];
  order: Order;
  /** The order's last state, and the seconds that it has been in it. */
  state: string;
  seconds: number;
}

export default group((_api, world) => {
  const visits = new Map<Coach, Visit>();
  /** Seconds for which a companion has waited, for approval or for a customer. */
  const waited = new Map<Coach, number>();
  let turn = 0;

  const hasWaited = (coach: Coach, seconds: number) => {
    waited.set(coach, (waited.get(coach) ?? 0) + 1);
    return (waited.get(coach) ?? 0) >= seconds && waited.delete(coach);
  };

  function book(coach: Coach): void {
    const customer = CUSTOMERS[turn % CUSTOMERS.length];
    const profile = coach.game_profiles[turn % coach.game_profiles.length];
    turn += 1;
    if (!customer || !profile) return;
    const booked = { game: profile.game, service_type: profile.service_type.split(',')[0] ?? '', duration: 1 };
    const order = addOrder(world, named(world, customer.name), coach, booked);
    if (!customer.haggles) order.payment_started_at = Date.now();
    visits.set(coach, { customer, order, state: '', seconds: 0 });
  }

  /** Advances a customer's visit by one second. */
  function advance(visit: Visit): void {
    const { customer, order } = visit;
    expire(order);
    const state = `${order.status}:${order.pending_quote?.id}`;
    Object.assign(visit, { state, seconds: state === visit.state ? visit.seconds + 1 : 0 });
    if (visit.seconds < 5) return;
    if (order.status === OrderStatus.PendingPayment) {
      if (order.pending_quote) {
        const { duration, total_amount, real_pay } = order.pending_quote;
        Object.assign(order, { duration, total_amount, real_pay, pending_quote: null, payment_started_at: Date.now() });
      } else if (order.payment_started_at || visit.seconds > PATIENCE_SECONDS) payOrder(world, order);
    } else if (order.status === OrderStatus.PendingConfirm) confirmOrder(world, order);
    else if (order.status >= OrderStatus.Completed) {
      const { score, text } = customer;
      if (order.status === OrderStatus.Completed) order.review = { score, text, reply: '', at: Date.now() };
      visits.delete(order.coach);
    }
  }

  world.every(1000, () => {
    if (!world.lively) return;
    for (const visit of visits.values()) advance(visit);
    for (const coach of world.coaches) {
      // Seeded companions are present without a heartbeat.
      const isSignedIn = Number.isFinite(coach.beat_at);
      if (coach.status === 0 && hasWaited(coach, 8)) decideApplication(world, coach, { approved: true });
      else if (isSignedIn && isAccepting(coach) && !visits.has(coach) && hasWaited(coach, 10)) book(coach);
    }
  });
});
