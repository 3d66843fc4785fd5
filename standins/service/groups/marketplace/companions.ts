// Companions: the public list, their own profile, presence, figures and withdrawals.
import { group, Refusal } from '../../api.ts';
import { list, paged, text, whole } from '../../fields.ts';
import { beijingMidnight } from '../../rules/credit.ts';
import {
  type Coach,
  coachAt,
  expire,
  FEE_RATE,
  type GameProfile,
  isAccepting,
  OrderStatus,
} from '../../rules/marketplace.ts';
import { availableBalance, settledIncome } from '../../rules/wallet.ts';
import type { User } from '../../world.ts';

/**
 * Covers a companion's whole course: applying, setting presence, being listed and reviewed, and
 * drawing out money. A user has one coach record, which `own` finds or refuses, and applying again
 * after a rejection reuses it. Ratings, totals and averages aren't stored but worked out from the
 * completed orders on each request. Both applying and editing run the body through `settings`, so
 * the same limits hold for each.
 */
const PRESENCES = ['accepting', 'away', 'resting'] as const;
const RATINGS: Record<string, number[] | undefined> = { positive: [4, 5], neutral: [3], negative: [1, 2] };
/**
 * Amounts are whole hundredths of a yuan, so 1000 is the 10 yuan named in the refusal; the hourly
 * price limits below use the same unit.
 */
const LEAST_WITHDRAWAL = 1000;

export default group((api, world) => {
  const { withdrawals } = world;

  const doneBy = (coach: Coach) =>
    world.orders.filter((order) => order.coach === coach && order.status === OrderStatus.Completed);
  // Copies the review's fields next to its order; orders without a review flatten away.
  const reviewsOf = (coach: Coach) =>
    doneBy(coach).flatMap((order) => (order.review ? { order, ...order.review } : []));
  // An empty list gives 0, where dividing by its length would give NaN.
  const mean = (values: number[]) =>
    values.length ? values.reduce((sum, value) => sum + value, 0) / values.length : 0;

  const view = (coach: Coach) => {
    // The first profile's fields are spread into the top level of the answer, which is where the
    // list's price_hour sort finds its value. `game` must come after that spread, so that the
    // joined names of all profiles replace the first one's.
    const [first] = coach.game_profiles;
    return {
      id: coach.id,
      user_id: coach.user.id,
      nickname: coach.user.nickname,
      avatar: coach.user.avatar,
      gender: coach.user.gender,
      city: coach.city,
      status: coach.status,
      reject_reason: coach.reject_reason,
      online: isAccepting(coach),
      presence_state: coach.presence_state,
      ...first,
      game: coach.game_profiles.map((profile) => profile.game).join(','),
      game_profiles: coach.game_profiles,
      total_orders: doneBy(coach).length,
      avg_score: Number(mean(reviewsOf(coach).map((review) => review.score)).toFixed(1)),
      recent_views: coach.recent_views,
      photos: coach.photos,
      voice_intro_key: coach.voice_intro_key,
      voice_intro_duration: coach.voice_intro_duration,
    };
  };

  const own = (user: User): Coach => {
    const coach = world.coaches.find((one) => one.user === user);
    if (!coach) throw new Refusal('你还不是陪玩', { status: 404, code: 30004 });
    return coach;
  };

  api.open.get('/api/coaches', ({ query }) => {
    const [game, gender, sort] = [query.get('game'), query.get('gender'), query.get('sort')];
    // Only coaches with status 1 are listed. The joined names are split again so that the filter
    // matches whole names, not parts of them; a game name containing a comma would never match.
    const found = world.coaches
      .filter((coach) => coach.status === 1)
      .map(view)
      .filter((coach) => !game || coach.game.split(',').includes(game))
      .filter((coach) => !gender || coach.gender === gender);
    if (sort === 'price_hour') found.sort((a, b) => (a.price_hour ?? 0) - (b.price_hour ?? 0));
    if (sort === 'avg_score') found.sort((a, b) => b.avg_score - a.avg_score);
    if (sort === 'total_orders') found.sort((a, b) => b.total_orders - a.total_orders);
    // This sort has to run last. Array sorting is stable, so coaches that are online move to the
    // front while each group keeps the order chosen above.
    if (query.get('online_first') === 'true') found.sort((a, b) => Number(b.online) - Number(a.online));
    return paged(found, query, 12);
  });

  api.open.get('/api/coaches/{id}', ({ path }) => view(coachAt(world, path.id)));

  api.post('/api/coaches/{id}/view', ({ path }) => {
    coachAt(world, path.id).recent_views += 1;
  });

  api.open.get('/api/coaches/{id}/reviews', ({ path, query }) => {
    const reviews = reviewsOf(coachAt(world, path.id));
    // An unknown or missing rating finds no scores, and the filter below then shows each review.
    const scores = RATINGS[query.get('rating') ?? ''];
    const shown = reviews
      .filter((review) => !scores || scores.includes(review.score))
      .map(({ order, score, text: said, reply, at }) => ({
        id: order.id,
        nickname: order.customer.nickname,
        avatar: order.customer.avatar,
        game: order.game,
        score,
        text: said,
        reply,
        created_at: new Date(at).toISOString(),
      }));
    // The figures use all reviews, not the filtered ones, so choosing a rating doesn't change
    // them. Scores of 5, 4, 3 and 1 give an average of 3.25, a positive rate of 50 and the
    // distribution 1, 0, 1, 1, 1.
    const good = reviews.filter((review) => review.score >= 4).length;
    return {
      ...paged(shown, query, 10),
      average: mean(reviews.map((review) => review.score)),
      positive_rate: reviews.length ? Math.round((good / reviews.length) * 100) : 0,
      distribution: [1, 2, 3, 4, 5].map((score) => reviews.filter((review) => review.score === score).length),
    };
  });

  api.post('/api/coach/reviews/{id}/reply', ({ user, path, body }) => {
    const found = reviewsOf(own(user)).find((review) => review.order.id === whole(path.id));
    if (!found?.order.review) throw new Refusal('评价不存在', { status: 404 });
    // The reply is written to the order's own review. `found` is a copy of its fields, so a reply
    // set there would be lost.
    found.order.review.reply = text(body.text);
  });

  const profilesOf = (value: unknown): GameProfile[] =>
    list(value).map((given) => {
      const profile = given as Record<string, unknown>;
      // A missing hourly price becomes 0 and is refused below, whereas a missing price_game is
      // accepted and stored as 0.
      const price_hour = whole(profile.price_hour) ?? 0;
      if (!text(profile.game) || !text(profile.service_type)) throw new Refusal('请选择游戏和服务方向');
      if (price_hour < 1 || price_hour > 1_000_000) throw new Refusal('时薪应在0.01至10000元之间');
      return {
        game: text(profile.game),
        rank: text(profile.rank),
        description: text(profile.description),
        service_type: text(profile.service_type),
        price_hour,
        price_game: whole(profile.price_game) ?? 0,
        availability: text(profile.availability),
        region: text(profile.region),
      };
    });

  // The voice fields are returned only when the body names the key. Otherwise the spread adds
  // nothing and Object.assign leaves the stored introduction as it was. Photos are part of each
  // result, so they are replaced on every save, with the first six kept.
  const settings = (body: Record<string, unknown>): Partial<Coach> => {
    const game_profiles = profilesOf(body.game_profiles);
    if (!game_profiles.length) throw new Refusal('请至少选择一款游戏');
    return {
      game_profiles,
      photos: list(body.photos).map(text).slice(0, 6),
      ...('voice_intro_key' in body && {
        voice_intro_key: text(body.voice_intro_key),
        voice_intro_duration: whole(body.voice_intro_duration) ?? 0,
      }),
    };
  };

  api.post('/api/coach/apply', ({ user, body }) => {
    if (!user.real_name_verified) throw new Refusal('请先完成实名认证');
    const earlier = world.coaches.find((coach) => coach.user === user);
    // Status 2 is the only one that may apply again; by the refusal's wording, the others are
    // under review or approved.
    if (earlier && earlier.status !== 2) throw new Refusal('你的申请正在审核或已通过');
    // Checked before a record is made or touched, so bad input neither adds a coach nor changes
    // the earlier one.
    const given = settings(body);
    const coach: Coach = earlier ?? {
      id: world.nextId(),
      user,
      status: 0,
      reject_reason: '',
      presence_state: 'resting',
      beat_at: 0,
      city: '',
      game_profiles: [],
      photos: [],
      voice_intro_key: '',
      voice_intro_duration: 0,
      recent_views: 0,
    };
    if (!earlier) world.coaches.push(coach);
    // A repeated application keeps the record's id, city and view count, takes the new settings
    // and goes back to status 0.
    Object.assign(coach, given, { status: 0, reject_reason: '' });
    return view(coach);
  });

  api.get('/api/coach/profile', ({ user }) => view(own(user)));

  api.put('/api/coach/profile', ({ user, body }) => {
    const coach = own(user);
    Object.assign(coach, settings(body));
    return view(coach);
  });

  const present = (user: User, state: unknown) => {
    const coach = own(user);
    // Searching the list both checks the unknown input and gives it the narrow type that the coach
    // record needs.
    const presence_state = PRESENCES.find((one) => one === state);
    if (!presence_state) throw new Refusal('状态不正确');
    if (coach.status !== 1) throw new Refusal('审核通过后才能接单', { status: 403 });
    // Stored before `isAccepting` is asked, so the answer reflects the new state and the fresh
    // beat_at.
    Object.assign(coach, { presence_state, beat_at: Date.now() });
    return { presence_state, online: isAccepting(coach) };
  };

  api.post('/api/coach/presence', ({ user, body }) => present(user, body.state));
  api.post('/api/coach/online', ({ user }) => present(user, 'accepting'));
  api.post('/api/coach/offline', ({ user }) => present(user, 'resting'));
  api.post('/api/coach/presence/heartbeat', ({ user }) => {
    // Renews the time only: the chosen presence stays as it is, and no approval is asked for.
    own(user).beat_at = Date.now();
  });

  api.get('/api/coach/dashboard', ({ user }) => {
    const coach = own(user);
    const mine = world.orders.filter((order) => order.coach === coach);
    // Runs before the statuses are read below, so an order that has just expired isn't counted
    // under its old status.
    for (const order of mine) expire(order);
    const open = [OrderStatus.PendingAccept, OrderStatus.Accepted, OrderStatus.InService, OrderStatus.PendingConfirm];
    const reviews = reviewsOf(coach);
    return {
      today_income: settledIncome(world, coach, beijingMidnight()),
      pending_orders: mine.filter((order) => order.status === OrderStatus.PendingAccept).length,
      completed_orders: doneBy(coach).length,
      reviews: { total: reviews.length, average: mean(reviews.map((review) => review.score)) },
      fee_rate: FEE_RATE,
      balance: availableBalance(world, user),
      settled_income: settledIncome(world, coach),
      pending_gross: mine
        .filter((order) => open.includes(order.status))
        .reduce((sum, order) => sum + order.real_pay, 0),
      withdraw_minimum: LEAST_WITHDRAWAL,
      legacy_orders: 0,
      withdrawals: withdrawals
        .filter((one) => one.user === user)
        .slice(0, 50)
        .map(({ user: _, ...one }) => one),
    };
  });

  api.post('/api/points/withdraw-balance', ({ user, body }) => {
    const amount = whole(body.amount) ?? 0;
    if (amount < LEAST_WITHDRAWAL) throw new Refusal('提现金额不能少于 10 元');
    if (!['alipay', 'wechat'].includes(text(body.account_type)) || !text(body.account_info)) {
      throw new Refusal('请填写收款账号');
    }
    if (amount > availableBalance(world, user)) throw new Refusal('可提现余额不足');
    const request = { id: world.nextId(), created_at: new Date().toISOString(), amount, status: 0, reject_reason: '' };
    // Added at the front so that the dashboard's first fifty are the newest. The owner is stored
    // for that filter but left out of the answer.
    withdrawals.unshift({ user, ...request });
    return request;
  });
});
