// Reward tasks: the publisher's reward is held until the task is done, given back, or decided by the platform.
import { group, Refusal } from '../api.ts';
import { paged, text, whole } from '../fields.ts';
import type { User } from '../world.ts';

/**
 * Runs reward tasks from publication to payment, holding them in one array with the newest first.
 * Publishing takes the reward off the publisher's balance; a task then goes from open to selected,
 * active and completed, where the chosen applicant is paid. Closing or a missed deadline returns
 * the reward, and a dispute moves an active task to arbitration. Handlers fetch a task through
 * bountyAt, own or party, which check deadline, ownership and status, and answer with view, which
 * flattens it for the client. The status numbers go to clients as they are.
 */
const [OPEN, CLOSED, COMPLETED, SELECTED, ACTIVE, ARBITRATION] = [0, 1, 2, 3, 4, 5];
/**
 * Follows the money apart from the status: paid out is SETTLED, refunded is RETURNED, and a task
 * in arbitration stays HELD.
 */
const [HELD, SETTLED, RETURNED] = [1, 2, 3];
/**
 * The platform's share, taken from the payout and not added to the price: a reward of 12000 shows
 * a fee of 600 and pays 11400.
 */
const FEE_RATE = 0.05;
/**
 * In milliseconds, to be added to Date.now().
 */
const DAY = 86_400_000;

interface Application {
  id: number;
  user: User;
  message: string;
  created_at: string;
}

/**
 * Amounts are in hundredths of a yuan. The selected application is the same object as its entry in
 * applications, not a copy, and standing relies on that identity.
 */
interface Bounty {
  id: number;
  publisher: User;
  title: string;
  description: string;
  game: string;
  region: string;
  service_type: string;
  target_rank: string;
  expected_time: string;
  reward_amount: number;
  application_deadline: string;
  status: number;
  escrow_status: number;
  applications: Application[];
  selected: Application | null;
  reviews: { id: number; from: User; of: User; score: number; content: string; created_at: string }[];
  /**
   * Null until the publisher asks for arbitration; status 0 means that evidence is still accepted.
   */
  dispute: {
    id: number;
    reason: string;
    status: number;
    decision: string;
    decision_reason: string;
    evidence: { id: number; user: User; object_key: string; note: string }[];
  } | null;
  created_at: string;
}

const FIRST: [who: string, title: string, game: string, type: string, target: string, time: string, yuan: number][] = [
  ['小满', '周末前帮我上钻石', '英雄联盟', '陪玩上分', '钻石', '今天 20:00 后', 120],
  ['初七', '教我打机密航天', '三角洲行动', '技术教学', '', '明天下午', 60],
  ['麦芽糖', '练一晚上道具点位', '无畏契约', '技术教学', '铂金', '今天 22:00', 80],
  ['陈皮', '双排吃鸡，要会开车', '绝地求生', '陪玩上分', '', '明天晚上', 50],
  ['二两', '找人一起打天人之战', '永劫无间', '陪玩上分', '陨星', '今天', 45],
  ['南瓜', '差三颗星，急', '英雄联盟', '陪玩上分', '翡翠', '今天', 66],
];

export default group((api, world) => {
  const bounties: Bounty[] = [];

  // Does not touch the balance: the operation that accepts a new task takes the reward off before
  // it calls this. The Omit type keeps callers from setting the id, the status or the escrow
  // themselves.
  const publish = (
    publisher: User,
    given: Omit<
      Bounty,
      | 'id'
      | 'publisher'
      | 'status'
      | 'escrow_status'
      | 'applications'
      | 'selected'
      | 'reviews'
      | 'dispute'
      | 'created_at'
    >,
  ): Bounty => {
    const bounty: Bounty = {
      id: world.nextId(),
      publisher,
      status: OPEN,
      escrow_status: HELD,
      applications: [],
      selected: null,
      reviews: [],
      dispute: null,
      created_at: new Date().toISOString(),
      ...given,
    };
    // Added at the front, which gives the lists their newest-first order without sorting.
    bounties.unshift(bounty);
    return bounty;
  };

  const people = [...world.users.values()];
  // Adds without checks; the apply operation tests for the publisher, the status and a second
  // application beforehand.
  const apply = (bounty: Bounty, user: User, message: string) =>
    bounty.applications.push({ id: world.nextId(), user, message, created_at: new Date().toISOString() });
  // Sample tasks whose publisher is not among the users are skipped. Deadlines are spread out, the
  // first one day ahead and the sixth six days.
  for (const [index, [who, title, game, service_type, target_rank, expected_time, yuan]] of FIRST.entries()) {
    const publisher = people.find((user) => user.nickname === who);
    if (!publisher) continue;
    const application_deadline = new Date(Date.now() + (index + 1) * DAY).toISOString();
    // An entry of 120 yuan is stored as 12000.
    const terms = { region: '全区服 / 全区服', reward_amount: yuan * 100, application_deadline };
    const description = '语气好一点就行，其他按约定来。';
    const bounty = publish(publisher, { title, description, game, service_type, target_rank, expected_time, ...terms });
    // The slice widens with the index: the first task takes the people at 7 and 8, the sixth those
    // at 12 to 18, if there are so many. The publisher is left out.
    for (const user of people.slice(7 + index, 9 + index * 2))
      if (user !== publisher) apply(bounty, user, '我可以，现在就有空。');
  }

  /** A task that found nobody in time goes back with its reward. */
  const expire = (bounty: Bounty): void => {
    // Runs when tasks are read, not on a timer. Only an open task expires, so one with a chosen
    // applicant outlives its deadline. It may call close, declared further down, because it first
    // runs after the setup has finished.
    if (bounty.status === OPEN && Date.parse(bounty.application_deadline) < Date.now()) close(bounty);
  };

  // Refunds without looking at the status, so a second call would pay the reward back twice.
  // Callers must make sure that the task is still open or selected.
  const close = (bounty: Bounty): void => {
    bounty.status = CLOSED;
    bounty.escrow_status = RETURNED;
    bounty.publisher.balance += bounty.reward_amount;
  };

  const bountyAt = (id: string): Bounty => {
    const bounty = bounties.find((one) => one.id === whole(id));
    if (!bounty) throw new Refusal('悬赏不存在', { status: 404 });
    // Expiring before the return means that callers see CLOSED on an overdue task and need no
    // deadline test of their own.
    expire(bounty);
    return bounty;
  };

  // Checks in order that the task exists, that the user published it, and that its status is among
  // those allowed. The status test is what keeps a repeated request from paying or refunding
  // again.
  const own = (id: string, user: User, ...allowed: number[]): Bounty => {
    const bounty = bountyAt(id);
    if (bounty.publisher !== user) throw new Refusal('仅发布者可以管理此悬赏', { status: 403 });
    if (!allowed.includes(bounty.status)) throw new Refusal('悬赏状态已变化，请刷新后重试');
    return bounty;
  };

  // Admits the publisher and the chosen applicant. Before a selection there is no second party,
  // and applicants who were not chosen are refused.
  const party = (id: string, user: User): Bounty => {
    const bounty = bountyAt(id);
    if (bounty.publisher !== user && bounty.selected?.user !== user)
      throw new Refusal('仅参与双方可以查看', { status: 403 });
    return bounty;
  };

  // Ordered by task, newest first, and within a task by newest review.
  const reviewsOf = (user: User) => bounties.flatMap((bounty) => bounty.reviews).filter((review) => review.of === user);
  // The share of scores of 4 or 5 as a whole percentage: 5, 4 and 2 give 67. Null, not 0, tells
  // clients that there are no reviews yet.
  const positive = (user: User): number | null => {
    const scores = reviewsOf(user).map((review) => review.score);
    return scores.length ? Math.round((scores.filter((score) => score >= 4).length / scores.length) * 100) : null;
  };

  // The destructuring takes out the fields that hold whole users, applications or the dispute, so
  // that the spread sends plain values only. A new field of Bounty that holds a user must be taken
  // out here as well.
  const view = ({ publisher, applications, selected, reviews, dispute, ...bounty }: Bounty) => ({
    ...bounty,
    applicants: applications.length,
    user_id: publisher.id,
    publisher_nickname: publisher.nickname,
    publisher_avatar: publisher.avatar,
    publisher_credit_score: 100,
    publisher_profile: {
      verified: publisher.real_name_verified,
      credit_score: 100,
      positive_rate: positive(publisher),
      published_count: bounties.filter((one) => one.publisher === publisher).length,
      accepted_count: bounties.filter((one) => one.selected?.user === publisher).length,
    },
    selected_application_id: selected?.id ?? null,
    selected_user_id: selected?.user.id ?? null,
    platform_fee: Math.round(bounty.reward_amount * FEE_RATE),
    has_arbitration: dispute !== null,
  });

  // 0 while nobody is chosen, 1 for the chosen application and 2 for the others, which are thus
  // rejected without a change to their records.
  const standing = (bounty: Bounty, application: Application): number =>
    bounty.selected ? (bounty.selected === application ? 1 : 2) : 0;

  // Leaves out the message, because the open list of applicants uses this too; the publisher's own
  // list adds it.
  const applicant = (bounty: Bounty, application: Application) => {
    const { user, id, created_at } = application;
    const latest_review = reviewsOf(user)[0]?.content ?? '';
    const { nickname, avatar, bio } = user;
    const status = standing(bounty, application);
    return { id, user_id: user.id, nickname, avatar, bio, credit_score: 100, latest_review, status, created_at };
  };

  api.open.get('/api/bounties', ({ query }) => {
    const [game, type, time] = [query.get('game'), query.get('service_type'), query.get('time')];
    // Must come before the filter, or overdue tasks would still be listed as open.
    for (const bounty of bounties) expire(bounty);
    const found = bounties
      .filter((bounty) => bounty.status === OPEN && (!game || bounty.game === game))
      .filter((bounty) => !type || bounty.service_type === type)
      .filter((bounty) => !time || bounty.expected_time.includes(time))
      .map(view);
    if (query.get('sort') === 'reward_amount') found.sort((a, b) => b.reward_amount - a.reward_amount);
    if (query.get('sort') === 'application_deadline') {
      // Comparing text gives the order in time because deadlines are stored by toISOString, in one
      // format and in UTC.
      found.sort((a, b) => a.application_deadline.localeCompare(b.application_deadline));
    }
    return paged(found, query, 12);
  });

  api.get('/api/bounties/terms', ({ user }) => ({ balance: user.balance, fee_rate: FEE_RATE }));

  api.post('/api/bounties', ({ user, body }) => {
    const [title, game, deadline] = [text(body.title), text(body.game), Date.parse(text(body.application_deadline))];
    // A missing, fractional or unreadable amount becomes 0 and is refused below.
    const reward_amount = whole(body.reward_amount) ?? 0;
    if (!title || !game) throw new Refusal('请填写标题和游戏');
    if (reward_amount <= 0) throw new Refusal('请填写悬赏金额');
    // Written as a negation so that an unreadable date is refused too: Date.parse gives NaN, and
    // NaN > now is false.
    if (!(deadline > Date.now())) throw new Refusal('报名截止时间需晚于现在');
    if (reward_amount > user.balance) throw new Refusal('可用余额不足');
    // Taken after the last check, so a refusal costs nothing. With no await between the check and
    // this line, another request can't spend the same balance.
    user.balance -= reward_amount;
    const bounty = publish(user, {
      title,
      game,
      description: text(body.description),
      region: text(body.region),
      service_type: text(body.service_type),
      target_rank: text(body.target_rank),
      expected_time: text(body.expected_time),
      reward_amount,
      application_deadline: new Date(deadline).toISOString(),
    });
    return view(bounty);
  });

  api.get('/api/bounties/mine', ({ user, query }) => {
    const tab = query.get('tab');
    const rows = bounties.flatMap((bounty) => {
      const application = bounty.applications.find((one) => one.user === user);
      if (!application) return [];
      const place = standing(bounty, application);
      const wanted: Record<string, boolean> = {
        selected: place === 1,
        active: place === 1 && bounty.status === ACTIVE,
        completed: place === 1 && bounty.status === COMPLETED,
        rejected: place === 2,
      };
      // Only an explicit false drops the row, so a missing or unknown tab shows every application
      // of the user.
      if (wanted[tab ?? ''] === false) return [];
      const mine = { application_id: application.id, is_selected: place === 1, is_rejected: place === 2 };
      return { ...view(bounty), ...mine, applied_at: application.created_at };
    });
    return paged(rows, query, 12);
  });

  api.get('/api/bounties/published', ({ user, query }) => {
    // The text "0" is not empty, so it does select open tasks. An absent or unreadable status
    // leaves the list unfiltered.
    const status = query.get('status') ? whole(query.get('status')) : undefined;
    const rows = bounties
      .filter((bounty) => bounty.publisher === user && (status === undefined || bounty.status === status))
      .map((bounty) => ({
        ...view(bounty),
        pending_applicants: bounty.selected ? 0 : bounty.applications.length,
        selected_nickname: bounty.selected?.user.nickname ?? '',
      }));
    return paged(rows, query, 12);
  });

  api.open.get('/api/bounties/{id}', ({ path }) => view(bountyAt(path.id)));

  api.open.get('/api/bounties/{id}/applicants', ({ path, query }) => {
    const bounty = bountyAt(path.id);
    return paged(
      bounty.applications.map((one) => applicant(bounty, one)),
      query,
    );
  });

  api.get('/api/bounties/{id}/applications', ({ user, path }) => {
    // Naming all six statuses leaves only the test for ownership.
    const bounty = own(path.id, user, OPEN, CLOSED, COMPLETED, SELECTED, ACTIVE, ARBITRATION);
    return { list: bounty.applications.map((one) => ({ ...applicant(bounty, one), message: one.message })) };
  });

  api.post('/api/bounties/{id}/apply', ({ user, path, body }) => {
    const bounty = bountyAt(path.id);
    if (bounty.publisher === user) throw new Refusal('不能报名自己的悬赏');
    // Also turns away late applications, since bountyAt has just closed an overdue task.
    if (bounty.status !== OPEN) throw new Refusal('此悬赏当前不可报名，请刷新查看最新状态');
    if (bounty.applications.some((one) => one.user === user)) throw new Refusal('你已经报名了');
    apply(bounty, user, text(body.message).slice(0, 500));
    return view(bounty);
  });

  api.post('/api/bounties/{id}/select', ({ user, path, body }) => {
    const bounty = own(path.id, user, OPEN);
    const application = bounty.applications.find((one) => one.id === whole(body.application_id));
    if (!application) throw new Refusal('报名不存在', { status: 404 });
    // Stores the found application itself, and from then on standing reports the others as
    // rejected.
    Object.assign(bounty, { status: SELECTED, selected: application });
    return view(bounty);
  });

  api.post('/api/bounties/{id}/start', ({ user, path }) => {
    const bounty = own(path.id, user, SELECTED);
    bounty.status = ACTIVE;
    return view(bounty);
  });

  api.post('/api/bounties/{id}/close', ({ user, path }) => {
    // Possible until work starts; an active task can only be completed or taken to arbitration.
    const bounty = own(path.id, user, OPEN, SELECTED);
    close(bounty);
    return view(bounty);
  });

  api.post('/api/bounties/{id}/complete', ({ user, path }) => {
    const bounty = own(path.id, user, ACTIVE);
    Object.assign(bounty, { status: COMPLETED, escrow_status: SETTLED });
    // The chosen applicant gets 95 percent, so 11400 of 12000. The status has already left ACTIVE,
    // so a repeated request is refused before it reaches this line.
    if (bounty.selected) bounty.selected.user.balance += Math.round(bounty.reward_amount * (1 - FEE_RATE));
    return view(bounty);
  });

  api.post('/api/bounties/{id}/arbitrate', ({ user, path, body }) => {
    const bounty = own(path.id, user, ACTIVE);
    const reason = text(body.reason);
    if (reason.length < 4 || reason.length > 1000) throw new Refusal('请用 4–1000 个字说明原因');
    // No money moves here: the reward stays held, and leaving ACTIVE blocks completion.
    bounty.status = ARBITRATION;
    bounty.dispute = { id: world.nextId(), reason, status: 0, decision: '', decision_reason: '', evidence: [] };
    return view(bounty);
  });

  api.get('/api/bounties/{id}/contact', ({ user, path, query }) => {
    const bounty = own(path.id, user, OPEN, CLOSED, COMPLETED, SELECTED, ACTIVE, ARBITRATION);
    const application = bounty.applications.find((one) => one.id === whole(query.get('application_id')));
    if (!application) throw new Refusal('报名不存在', { status: 404 });
    return { user_id: application.user.id };
  });

  api.get('/api/bounties/{id}/dispute', ({ user, path }) => {
    const { dispute } = party(path.id, user);
    if (!dispute) throw new Refusal('没有仲裁记录', { status: 404 });
    // Drops the uploader from each piece of evidence, so no user record goes out with the dispute.
    return { ...dispute, evidence: dispute.evidence.map(({ user: _, ...one }) => one) };
  });

  api.post('/api/bounty-arbitrations/{id}/evidence', ({ user, path, body }) => {
    // The path carries the id of the dispute, not of the task, so the task is found through it and
    // party then checks the user.
    const bounty = bounties.find((one) => one.dispute?.id === whole(path.id));
    const dispute = bounty && party(String(bounty.id), user).dispute;
    // An unknown id leaves dispute undefined and ends here as well, with the same message as a
    // closed dispute.
    if (dispute?.status !== 0) throw new Refusal('仲裁已结束');
    if (!world.files.has(text(body.object_key))) throw new Refusal('图片不存在，请重新上传');
    // Counted per user, so one side can't use up the other's 12.
    if (dispute.evidence.filter((one) => one.user === user).length >= 12) throw new Refusal('每人最多上传 12 张证据');
    // Built without the user, who is added only to the stored entry, so the same object can be
    // returned to the client.
    const evidence = { id: world.nextId(), object_key: text(body.object_key), note: text(body.note).slice(0, 500) };
    dispute.evidence.push({ user, ...evidence });
    return evidence;
  });

  api.open.get('/api/bounty-users/{id}/reviews', ({ path, query }) => {
    const user = world.users.get(whole(path.id) ?? 0);
    if (!user) throw new Refusal('用户不存在', { status: 404 });
    // Replaces the two user objects of a review with the writer's nickname.
    const rows = reviewsOf(user).map(({ from, of, ...review }) => ({ ...review, nickname: from.nickname }));
    return { ...paged(rows, query), positive_rate: positive(user) };
  });

  api.post('/api/bounties/{id}/reviews', ({ user, path, body }) => {
    const bounty = party(path.id, user);
    // Half points such as 4.5 are not whole and become 0, which the range test refuses.
    const score = whole(body.score) ?? 0;
    if (bounty.status !== COMPLETED || !bounty.selected) throw new Refusal('任务完成后才可以评价');
    if (score < 1 || score > 5) throw new Refusal('请选择评分');
    if (bounty.reviews.some((review) => review.from === user)) throw new Refusal('你已经评价过了');
    // The review goes to the other side. With one review per person, a task holds two at most.
    const of = user === bounty.publisher ? bounty.selected.user : bounty.publisher;
    const content = text(body.content).slice(0, 500);
    bounty.reviews.unshift({
      id: world.nextId(),
      from: user,
      of,
      score,
      content,
      created_at: new Date().toISOString(),
    });
  });
});
