// Companion orders, from booking to review. Both parties only send requests; the service changes the status.
import { html } from 'hono/html';
import { group, Refusal } from '../../api.ts';
import { paged, text, whole } from '../../fields.ts';
import { requireCredit } from '../../rules/credit.ts';
import {
  addOrder,
  coachAt,
  confirmOrder,
  expire,
  isAccepting,
  type Order,
  OrderStatus,
  orderView,
  payOrder,
  tellOfOrder,
} from '../../rules/marketplace.ts';
import { addRoom, closeRoom } from '../../rules/rooms.ts';
import { accounts } from '../../seed/people.ts';
import type { User } from '../../world.ts';

const REASONS = ['changed_mind', 'coach_too_slow', 'other'];
/**
 * An order moves through the first six in this sequence. Cancelled and Refunded are the ends that
 * a cancellation leads to.
 */
const { PendingPayment, PendingAccept, Accepted, InService, PendingConfirm, Completed, Cancelled, Refunded } =
  OrderStatus;

export default group((api, world) => {
  // Handlers look orders up through here, so `expire` runs before they read the status and no
  // decision rests on an outdated one.
  const orderAt = (id: string): Order => {
    const order = world.orders.find((one) => one.id === whole(id));
    if (!order) throw new Refusal('订单不存在', { status: 404, code: 40004 });
    expire(order);
    return order;
  };

  /** The order, if the caller has that role in it. */
  const orderOf = (id: string, user: User, role: 'user' | 'coach'): Order => {
    const order = orderAt(id);
    // Someone else's order gets the same refusal as a missing one, so the answer doesn't reveal
    // that the id exists.
    if ((role === 'coach' ? order.coach.user : order.customer) !== user) {
      throw new Refusal('订单不存在', { status: 404, code: 40004 });
    }
    return order;
  };

  // For operations open to both parties. A caller who isn't the customer is checked as the coach,
  // so a stranger still gets the 404 from `orderOf`.
  const either = (id: string, user: User): Order => {
    const order = orderAt(id);
    return orderOf(id, user, order.customer === user ? 'user' : 'coach');
  };

  // Guards a transition: the other party or a timer may have moved the order since the client last
  // read it. Call it before changing anything, because it stops the handler by throwing.
  const must = (order: Order, ...allowed: OrderStatus[]): void => {
    if (!allowed.includes(order.status)) throw new Refusal('订单状态已变化，请刷新后重试', { code: 40009 });
  };

  // Anything other than `coach`, including a missing parameter, counts as the customer's side.
  const roleOf = (query: URLSearchParams) => (query.get('role') === 'coach' ? 'coach' : 'user');

  const listed = (user: User, role: 'user' | 'coach', query: URLSearchParams) => {
    const status = query.get('status') ? whole(query.get('status')) : undefined;
    const mine = world.orders.filter((order) => (role === 'coach' ? order.coach.user : order.customer) === user);
    // Expiry has to come before the status filter. Otherwise an overdue order would still be
    // listed under its old status.
    for (const order of mine) expire(order);
    // Without a `status` parameter, orders in every status are kept.
    const found = mine.filter((order) => status === undefined || order.status === status);
    return paged(
      found.map((order) => orderView(order, role)),
      query,
      10,
    );
  };

  api.get('/api/orders', ({ user, query }) => listed(user, roleOf(query), query));
  api.get('/api/coach/orders', ({ user, query }) => listed(user, 'coach', query));

  api.post('/api/orders', ({ user, body }) => {
    const coach = coachAt(world, body.coach_id);
    if (coach.user === user) throw new Refusal('不能预约自己');
    requireCredit(world, user);
    if (!isAccepting(coach)) throw new Refusal('该陪玩暂不接单，请稍后再试');
    const booked = {
      game: text(body.game),
      service_type: text(body.service_type),
      duration: whole(body.duration) ?? 0,
    };
    return orderView(addOrder(world, user, coach, booked), 'user');
  });

  api.get('/api/orders/{id}', ({ user, path, query }) => {
    // The role picks both the check and the view, so a customer who asks with `role=coach` is
    // refused instead of seeing the coach's view.
    const role = roleOf(query);
    return orderView(orderOf(path.id, user, role), role);
  });

  api.post('/api/orders/{id}/pay', ({ user, path, origin }) => {
    const order = orderOf(path.id, user, 'user');
    must(order, PendingPayment);
    // An open quote blocks payment and a started payment blocks a quote (see the quote operation),
    // so the price can't change while the customer is paying.
    if (order.pending_quote) throw new Refusal('请先确认陪玩的报价');
    // Keeps the first start time, so asking for the code again doesn't restart the payment.
    order.payment_started_at ??= Date.now();
    const pay_url = `${origin}/pay/${order.id}`;
    // Print the URL, since a phone can't reach it by scanning the code.
    if (world.lively) console.log(`Pay order ${order.id} at ${pay_url}`);
    return { pay_url };
  });

  // The cashier's own pages: scanning the code opens the first, its button pays.
  api.web.get('/pay/:id', (context) => {
    const order = orderAt(context.req.param('id'));
    return context.html(
      html`<!doctype html><meta charset="utf-8" /><title>收银台</title>
        <form method="post"><p>${order.game} · ${order.duration} 小时</p><button>支付 ¥${(order.real_pay / 100).toFixed(2)}</button></form>`,
    );
  });
  api.web.post('/pay/:id', (context) => {
    const order = orderAt(context.req.param('id'));
    // Checked again on submission, since the page may have been open for a while. A second press
    // gets a 409 and doesn't pay twice.
    if (order.status !== PendingPayment) return context.text('订单无需支付', 409);
    if (order.pending_quote) return context.text('请先确认陪玩的报价', 409);
    payOrder(world, order);
    return context.text('支付成功');
  });

  api.post('/api/orders/{id}/payment/status', ({ user, path }) => ({
    paid: orderOf(path.id, user, 'user').paid_at !== null,
  }));

  api.post('/api/orders/{id}/quote', ({ user, path, body }) => {
    const order = orderOf(path.id, user, 'coach');
    must(order, PendingPayment);
    if (order.payment_started_at) throw new Refusal('用户已开始支付，不能修改价格');
    if (order.pending_quote) throw new Refusal('已有待确认的报价');
    const [duration, total_amount] = [whole(body.duration) ?? 0, whole(body.total_amount) ?? 0];
    // Missing numbers became 0 above and are refused here. Amounts are in hundredths of a yuan, as
    // the cashier page divides by 100, so the upper limit is ¥10,000.
    if (duration < 1 || duration > 8 || total_amount < 1 || total_amount > 1_000_000) throw new Refusal('报价不正确');
    // Carries the order's existing discount over to the new price. If 5000 was reduced to 4000, a
    // quote of 6000 gives 6000 × 4000 / 5000 = 4800.
    const real_pay = Math.round((total_amount * order.real_pay) / order.total_amount);
    // The quote is only stored beside the order. Its duration and price take effect when the
    // customer accepts it.
    order.pending_quote = { id: world.nextId(), duration, total_amount, real_pay, note: text(body.note).slice(0, 200) };
    return orderView(order, 'coach');
  });

  api.post('/api/orders/{id}/quote/{quote_id}/{action}', ({ user, path }) => {
    const order = orderOf(path.id, user, 'user');
    const quote = order.pending_quote;
    // The id must match the open quote, so an answer to an earlier quote can't accept a newer one
    // with a different price.
    if (!quote || quote.id !== whole(path.quote_id)) throw new Refusal('报价已失效');
    const { duration, total_amount, real_pay } = quote;
    // Rejecting leaves the old duration and price in place. An unknown action throws before the
    // quote is cleared, so the quote stays open.
    if (path.action === 'accept') Object.assign(order, { duration, total_amount, real_pay });
    else if (path.action !== 'reject') throw new Refusal('接口不存在', { status: 404 });
    order.pending_quote = null;
    return orderView(order, 'user');
  });

  api.post('/api/orders/{id}/cancel', ({ user, path, body }) => {
    const order = orderOf(path.id, user, 'user');
    must(order, PendingPayment, PendingAccept);
    if (!REASONS.includes(text(body.reason))) throw new Refusal('请选择取消原因');
    // PendingAccept is reached by paying, so cancelling there ends as Refunded, while an unpaid
    // order ends as Cancelled.
    const status = order.status === PendingPayment ? Cancelled : Refunded;
    Object.assign(order, { status, cancel_reason: text(body.reason), cancel_note: text(body.note) });
    return orderView(order, 'user');
  });

  /** The companion's three steps. */
  const steps = {
    // These steps are shared by the coach's operations and the timer below. Each checks the status
    // first, so the customer isn't notified of a step that was refused.
    accept(order: Order) {
      must(order, PendingAccept);
      order.status = Accepted;
      tellOfOrder(world, order.customer, 'notify.order_accepted', order);
    },
    start(order: Order) {
      must(order, Accepted);
      Object.assign(order, { status: InService, start_time: Date.now() });
      tellOfOrder(world, order.customer, 'notify.order_started', order);
    },
    end(order: Order) {
      must(order, InService);
      Object.assign(order, { status: PendingConfirm, end_time: Date.now() });
      // The room exists only if one of the two asked for it through the voice-room operation, so
      // finding none is normal.
      const room = world.rooms.get(`room_order_${order.id}`);
      if (room) closeRoom(world, room);
      tellOfOrder(world, order.customer, 'notify.order_completed', order);
    },
  };

  // Registers one operation per step. The caller must be the order's coach, a check that the timer
  // skips by calling `steps` directly.
  for (const step of ['accept', 'start', 'end'] as const) {
    api.post(`/api/orders/{id}/${step}`, ({ user, path }) => {
      const order = orderOf(path.id, user, 'coach');
      steps[step](order);
      return orderView(order, 'coach');
    });
  }

  // Seeded companions that no client is signed in as serve their orders automatically, in a minute and a half.
  world.every(1000, () => {
    if (!world.lively) return;
    for (const order of world.orders) {
      // Skips unpaid orders, and those of coaches whose phone belongs to one of the seeded
      // accounts, which are left to whoever signs in there.
      if (!order.paid_at || accounts.some(({ phone }) => phone === order.coach.user.phone)) continue;
      const seconds = (Date.now() - order.paid_at) / 1000;
      // The thresholds count from payment, not from the previous step: accepted after 6 seconds,
      // started after 25, ended after 90. An order takes at most one step per tick, so an older
      // one catches up over several ticks.
      if (order.status === PendingAccept && seconds > 6) steps.accept(order);
      else if (order.status === Accepted && seconds > 25) steps.start(order);
      else if (order.status === InService && seconds > 90) steps.end(order);
    }
  });

  api.post('/api/orders/{id}/confirm', ({ user, path }) => {
    const order = orderOf(path.id, user, 'user');
    must(order, PendingConfirm);
    confirmOrder(world, order);
    return orderView(order, 'user');
  });

  api.post('/api/orders/{id}/review', ({ user, path, body }) => {
    const order = orderOf(path.id, user, 'user');
    const score = whole(body.score) ?? 0;
    must(order, Completed);
    // One review per order: it can't be replaced through this operation.
    if (order.review) throw new Refusal('你已经评价过这笔订单');
    if (score < 1 || score > 5) throw new Refusal('请选择评分');
    order.review = { score, text: text(body.text).slice(0, 500), reply: '', at: Date.now() };
    return orderView(order, 'user');
  });

  api.get('/api/orders/{id}/contact', ({ user, path }) => {
    const { customer, coach } = either(path.id, user);
    // Picks the other party: the customer gets the coach's details, and the coach the customer's.
    const { id: user_id, nickname, avatar } = customer === user ? coach.user : customer;
    return { user_id, nickname, avatar };
  });

  api.post('/api/orders/{id}/voice-room', ({ user, path }) => {
    const order = either(path.id, user);
    must(order, Accepted, InService);
    const room_id = `room_order_${order.id}`;
    const room_name = `${order.game}陪玩`;
    // The room id derives from the order id, so whichever party asks second gets the room that the
    // first one created.
    if (!world.rooms.has(room_id)) {
      const game_id = world.games.find((game) => game.name === order.game)?.id ?? 0;
      // The guild id is made up from the order and the limit is two, one place for each party.
      const given = { room_name, description: '', game_id, guild_id: `order_${order.id}`, tags: [], max_players: 2 };
      const room = addRoom(world, user, { ...given, password: '' }, room_id);
      // Empties the room again after its creation. Asking for the room doesn't count as entering
      // it, and both parties join by themselves.
      room.members.clear();
      room.invited = [order.customer.id, order.coach.user.id];
    }
    return { room_id, room_name, order_id: order.id };
  });

  // The stored entry holds its owner as a user object. It is taken out of the answer, and the
  // caller only learns whether the entry is their own.
  api.get('/api/orders/{id}/evidence', ({ user, path }) =>
    either(path.id, user).evidence.map(({ user: owner, ...one }) => ({ ...one, can_delete: owner === user })),
  );

  api.post('/api/orders/{id}/evidence', ({ user, path, body }) => {
    const order = either(path.id, user);
    const object_key = text(body.object_key);
    must(order, PendingConfirm, Completed);
    if (!world.files.has(object_key)) throw new Refusal('图片不存在，请重新上传');
    // The limit counts per person, so the customer and the coach can each add six.
    if (order.evidence.filter((one) => one.user === user).length >= 6) throw new Refusal('每笔订单最多上传 6 张凭证');
    const created_at = new Date().toISOString();
    const evidence = { id: world.nextId(), object_key, note: text(body.note).slice(0, 200), created_at };
    order.evidence.push({ user, ...evidence });
    return { ...evidence, can_delete: true };
  });

  api.delete('/api/orders/{id}/evidence/{evidence_id}', ({ user, path }) => {
    const order = either(path.id, user);
    // Drops an entry only if both the owner and the id match. If nothing was dropped, the id is
    // unknown or belongs to the other party, and both cases get the same 404.
    const rest = order.evidence.filter((one) => one.user !== user || one.id !== whole(path.evidence_id));
    if (rest.length === order.evidence.length) throw new Refusal('凭证不存在', { status: 404 });
    order.evidence = rest;
  });
});
