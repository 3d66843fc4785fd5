// Bounties: the hall, the own lists, the publisher's actions, reviews and disputes.
import { group, Refusal } from '../../api.ts';
import { paged, text, whole } from '../../fields.ts';
import {
  type Application,
  addApplication,
  addBounty,
  addDispute,
  addReview,
  BOUNTY_FEE_RATE,
  type Bounty,
  BountyStatus,
  bountyFee,
  closeBounty,
  completeBounty,
  expireBounties,
  selectApplication,
  startBounty,
  tellOfBounty,
} from '../../rules/bounties.ts';
import { creditOf, requireCredit } from '../../rules/credit.ts';
import { availableBalance } from '../../rules/wallet.ts';
import type { User } from '../../world.ts';

/**
 * Takes a bounty from posting to review: users apply, the publisher selects one application,
 * starts the work, then completes it or asks for arbitration, and both sides may review a
 * completed one. The handlers check the caller and the status, and leave most of the changes to
 * the imported rules functions. Lookups by bounty id first expire what is overdue, so the status
 * checks work on up-to-date bounties. Answers pass through `view`, which replaces nested users,
 * applications and disputes with ids, counts and a flag.
 */
const { Open, Completed, Selected, Active, Arbitration } = BountyStatus;

export default group((api, world) => {
  const { bounties } = world;

  /** All bounties, after expiring the overdue ones. */
  const current = (): Bounty[] => {
    expireBounties(world);
    return bounties;
  };

  // Searches through `current`, so a bounty whose time has run out is expired before the caller
  // tests its status.
  const bountyAt = (id: string): Bounty => {
    const bounty = current().find((one) => one.id === whole(id));
    if (!bounty) throw new Refusal('悬赏不存在', { status: 404 });
    return bounty;
  };

  /** The caller's own bounty, which must be in one of the `allowed` statuses if any are given. */
  const own = (id: string, user: User, ...allowed: BountyStatus[]): Bounty => {
    const bounty = bountyAt(id);
    if (bounty.publisher !== user) throw new Refusal('仅发布者可以管理此悬赏', { status: 403 });
    if (allowed.length > 0 && !allowed.includes(bounty.status)) throw new Refusal('悬赏状态已变化，请刷新后重试');
    return bounty;
  };

  // Until someone is selected, `selected?.user` is undefined and only the publisher gets through.
  const party = (id: string, user: User): Bounty => {
    const bounty = bountyAt(id);
    if (bounty.publisher !== user && bounty.selected?.user !== user)
      throw new Refusal('仅参与双方可以查看', { status: 403 });
    return bounty;
  };

  const reviewsOf = (user: User) => bounties.flatMap((bounty) => bounty.reviews).filter((review) => review.of === user);
  // The share of scores of 4 or more, as a whole percentage: 5, 4 and 2 give 2 of 3, so 67. A user
  // without reviews gets null, which keeps "no reviews yet" apart from a true 0.
  const positive = (user: User): number | null => {
    const scores = reviewsOf(user).map((review) => review.score);
    return scores.length ? Math.round((scores.filter((score) => score >= 4).length / scores.length) * 100) : null;
  };

  const view = (bounty: Bounty) => {
    // Taking these five out by name keeps them from being spread into the answer with the other
    // fields. A new field on a bounty that holds a user or other private data has to be added
    // here, or it will be sent out.
    const { publisher, applications, selected, reviews: _, dispute, ...fields } = bounty;
    const completed = bounties.filter((one) => one.status === Completed);
    return {
      ...fields,
      applicants: applications.length,
      user_id: publisher.id,
      publisher_nickname: publisher.nickname,
      publisher_avatar: publisher.avatar,
      publisher_credit_score: creditOf(world, publisher),
      publisher_profile: {
        verified: publisher.real_name_verified,
        credit_score: creditOf(world, publisher),
        positive_rate: positive(publisher),
        published_count: completed.filter((one) => one.publisher === publisher).length,
        accepted_count: completed.filter((one) => one.selected?.user === publisher).length,
      },
      selected_application_id: selected?.id ?? null,
      selected_user_id: selected?.user.id ?? null,
      platform_fee: bountyFee(bounty),
      has_arbitration: dispute !== null,
    };
  };

  // Gives 0 while nobody is selected, then 1 for the selected application and 2 for the others.
  // Three applicants read 0, 0, 0 before the choice and, if the second is taken, 2, 1, 2 after it.
  const standing = (bounty: Bounty, application: Application): number =>
    bounty.selected ? (bounty.selected === application ? 1 : 2) : 0;

  // Serves the public applicant list as well as the publisher's own, so the application's message
  // is left out here and added only in the publisher's handler.
  const applicant = (bounty: Bounty, application: Application) => {
    const { user, id, created_at } = application;
    const latest_review = reviewsOf(user)[0]?.content ?? '';
    const { nickname, avatar, bio } = user;
    const status = standing(bounty, application);
    const credit_score = creditOf(world, user);
    return { id, user_id: user.id, nickname, avatar, bio, credit_score, latest_review, status, created_at };
  };

  api.open.get('/api/bounties', ({ query }) => {
    const [game, type, time] = [query.get('game'), query.get('service_type'), query.get('time')];
    // An absent or empty filter lets everything through. The time filter looks for its text
    // anywhere in expected_time, while game and type must match exactly.
    const found = current()
      .filter((bounty) => bounty.status === Open && (!game || bounty.game === game))
      .filter((bounty) => !type || bounty.service_type === type)
      .filter((bounty) => !time || bounty.expected_time.includes(time))
      .map(view);
    // `found` is a fresh array from filter and map, so sorting it in place leaves the order of
    // world.bounties alone.
    if (query.get('sort') === 'reward_amount') found.sort((a, b) => b.reward_amount - a.reward_amount);
    if (query.get('sort') === 'application_deadline') {
      // Comparing text is enough for deadlines stored by the posting handler: toISOString writes
      // UTC with fixed widths, so text order is time order.
      found.sort((a, b) => a.application_deadline.localeCompare(b.application_deadline));
    }
    return paged(found, query, 12);
  });

  api.get('/api/bounties/terms', ({ user }) => {
    expireBounties(world);
    return { balance: availableBalance(world, user), fee_rate: BOUNTY_FEE_RATE };
  });

  api.post('/api/bounties', ({ user, body }) => {
    const [title, game, deadline] = [text(body.title), text(body.game), Date.parse(text(body.application_deadline))];
    const reward_amount = whole(body.reward_amount) ?? 0;
    requireCredit(world, user);
    if (!title || !game) throw new Refusal('请填写标题和游戏');
    if (reward_amount <= 0) throw new Refusal('请填写悬赏金额');
    // Date.parse gives NaN for a missing or unreadable date, and each comparison with NaN is
    // false. The negated form therefore refuses it, where `deadline <= Date.now()` would let it
    // through to toISOString, which throws.
    if (!(deadline > Date.now())) throw new Refusal('报名截止时间需晚于现在');
    if (reward_amount > availableBalance(world, user)) throw new Refusal('可用余额不足');
    // The reward leaves the publisher's balance at posting, not at completion. The debit stands
    // after the checks so that a refused request costs nothing, and no await separates it from the
    // balance test, so two requests can't both pass on the same money.
    user.balance -= reward_amount;
    const bounty = addBounty(world, user, {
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
    const rows = current().flatMap((bounty) => {
      const application = bounty.applications.find((one) => one.user === user);
      if (!application) return [];
      const place = standing(bounty, application);
      // Only an exact false drops a row, so a missing or unknown tab shows each application of the
      // user. The selected tab also keeps bounties that have since become active or completed,
      // because the place stays 1; on a bounty that is still Selected, the active tab gives false.
      const wanted: Record<string, boolean> = {
        selected: place === 1,
        active: place === 1 && bounty.status === Active,
        completed: place === 1 && bounty.status === Completed,
        rejected: place === 2,
      };
      if (wanted[tab ?? ''] === false) return [];
      const mine = { application_id: application.id, is_selected: place === 1, is_rejected: place === 2 };
      return { ...view(bounty), ...mine, applied_at: application.created_at };
    });
    return paged(rows, query, 12);
  });

  api.get('/api/bounties/published', ({ user, query }) => {
    // The query value is text, so "0" is truthy and still filters by status 0. Only a missing or
    // empty value means no filter, which is why the test below compares with undefined.
    const status = query.get('status') ? whole(query.get('status')) : undefined;
    // Applicants count as pending only while the bounty is open; in any other status the number is
    // 0, however many applied.
    const rows = current()
      .filter((bounty) => bounty.publisher === user && (status === undefined || bounty.status === status))
      .map((bounty) => ({
        ...view(bounty),
        pending_applicants: bounty.status === Open ? bounty.applications.length : 0,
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
    const bounty = own(path.id, user);
    return { list: bounty.applications.map((one) => ({ ...applicant(bounty, one), message: one.message })) };
  });

  api.post('/api/bounties/{id}/apply', ({ user, path, body }) => {
    const bounty = bountyAt(path.id);
    if (bounty.publisher === user) throw new Refusal('不能报名自己的悬赏');
    if (bounty.status !== Open) throw new Refusal('此悬赏当前不可报名，请刷新查看最新状态');
    // One application per user and bounty. `mine` relies on this too, since it finds a user's
    // application by taking the first match.
    if (bounty.applications.some((one) => one.user === user)) throw new Refusal('你已经报名了');
    requireCredit(world, user);
    addApplication(world, bounty, user, text(body.message).slice(0, 500));
    tellOfBounty(world, bounty.publisher, bounty, '有新的报名。');
    return view(bounty);
  });

  api.post('/api/bounties/{id}/select', ({ user, path, body }) => {
    const bounty = own(path.id, user, Open);
    // The search covers this bounty's applications only, so the id of an application to another
    // bounty is answered as not found.
    const application = bounty.applications.find((one) => one.id === whole(body.application_id));
    if (!application) throw new Refusal('报名不存在', { status: 404 });
    selectApplication(world, bounty, application);
    return view(bounty);
  });

  api.post('/api/bounties/{id}/start', ({ user, path }) => {
    const bounty = own(path.id, user, Selected);
    startBounty(world, bounty);
    return view(bounty);
  });

  api.post('/api/bounties/{id}/close', ({ user, path }) => {
    // Closing is possible only before the work starts. Once the bounty is active, the publisher's
    // ways on are completing it or arbitration.
    const bounty = own(path.id, user, Open, Selected);
    closeBounty(world, bounty);
    return view(bounty);
  });

  api.post('/api/bounties/{id}/complete', ({ user, path }) => {
    const bounty = own(path.id, user, Active);
    completeBounty(world, bounty);
    return view(bounty);
  });

  api.post('/api/bounties/{id}/arbitrate', ({ user, path, body }) => {
    const bounty = own(path.id, user, Active);
    const reason = text(body.reason);
    if (reason.length < 4 || reason.length > 1000) throw new Refusal('请用 4–1000 个字说明原因');
    // The reason is checked before this change, so a refused text leaves the bounty active and the
    // publisher can try again.
    bounty.status = Arbitration;
    addDispute(world, bounty, reason);
    tellOfBounty(world, bounty.selected?.user, bounty, '进入平台仲裁，请提交证据。');
    return view(bounty);
  });

  api.get('/api/bounties/{id}/contact', ({ user, path, query }) => {
    const bounty = own(path.id, user);
    const application = bounty.applications.find((one) => one.id === whole(query.get('application_id')));
    if (!application) throw new Refusal('报名不存在', { status: 404 });
    return { user_id: application.user.id };
  });

  api.get('/api/bounties/{id}/dispute', ({ user, path }) => {
    const { dispute } = party(path.id, user);
    if (!dispute) throw new Refusal('没有仲裁记录', { status: 404 });
    // Each piece of evidence is stored with its uploader's user object, which is taken out here
    // before sending.
    return { ...dispute, evidence: dispute.evidence.map(({ user: _, ...one }) => one) };
  });

  api.post('/api/bounty-arbitrations/{id}/evidence', ({ user, path, body }) => {
    const bounty = bounties.find((one) => one.dispute?.id === whole(path.id));
    // The path names a dispute, not a bounty, so the bounty is found first and its id turned back
    // into text for `party`, which refuses anyone but the two sides.
    const dispute = bounty && party(String(bounty.id), user).dispute;
    // An unknown dispute id leaves `dispute` undefined, whose status isn't 0 either, so it gets
    // the same refusal as a dispute that has ended.
    if (dispute?.status !== 0) throw new Refusal('仲裁已结束');
    if (!world.files.has(text(body.object_key))) throw new Refusal('图片不存在，请重新上传');
    // The limit is counted per side: twelve pieces from the publisher don't use up those of the
    // selected player.
    if (dispute.evidence.filter((one) => one.user === user).length >= 12) throw new Refusal('每人最多上传 12 张证据');
    const evidence = { id: world.nextId(), object_key: text(body.object_key), note: text(body.note).slice(0, 500) };
    dispute.evidence.push({ user, ...evidence });
    return evidence;
  });

  api.open.get('/api/bounty-users/{id}/reviews', ({ path, query }) => {
    const user = world.users.get(whole(path.id) ?? 0);
    if (!user) throw new Refusal('用户不存在', { status: 404 });
    const rows = reviewsOf(user).map(({ from, of, ...review }) => ({ ...review, nickname: from.nickname }));
    // The rate covers all the user's reviews, not just the page being sent.
    return { ...paged(rows, query), positive_rate: positive(user) };
  });

  api.post('/api/bounties/{id}/reviews', ({ user, path, body }) => {
    const bounty = party(path.id, user);
    // A missing score becomes 0 and fails the range test below.
    const score = whole(body.score) ?? 0;
    if (bounty.status !== Completed || !bounty.selected) throw new Refusal('任务完成后才可以评价');
    if (score < 1 || score > 5) throw new Refusal('请选择评分');
    if (bounty.reviews.some((review) => review.from === user)) throw new Refusal('你已经评价过了');
    addReview(world, bounty, user, score, text(body.content).slice(0, 500));
  });
});
