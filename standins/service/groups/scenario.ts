// Control endpoints for tests and demonstrations: operator actions, other members' actions, and injected faults.
import { group, Refusal } from '../api.ts';
import { list, text, whole } from '../fields.ts';
import { changeCredit } from '../rules/credit.ts';
import { giveEnergy } from '../rules/energy.ts';
import { notify } from '../rules/notices.ts';
import { decideApplication, decideArbitration } from '../rules/operators.ts';
import { userKnownAs } from '../rules/people.ts';

export default group((api, world) => {
  const { catalogue } = world;

  const who = (value: unknown) => userKnownAs(world, value);

  /** `{ maintenance, notice, advertisements, rewards }`, each on or off, and `flags` and `sections` to merge in. */
  api.open.post('/standin/switches', ({ body }) => {
    const section = (name: string, fields: object) => {
      catalogue.sections[name] = { ...catalogue.sections[name], ...fields };
    };
    if ('maintenance' in body) section('maintenance', { enabled: body.maintenance === true });
    if ('notice' in body) section('client_notice', { enabled: body.notice === true, version: String(world.nextId()) });
    if ('advertisements' in body) catalogue.advertising = body.advertisements === true;
    if ('rewards' in body) catalogue.flags.invite_activity = body.rewards === true;
    Object.assign(catalogue.flags, body.flags);
    for (const [name, fields] of Object.entries(body.sections ?? {})) section(name, fields);
    catalogue.revision += 1;
  });

  /**
   * `{ method, path, times, carriedOut, delay, status, code, message, answer }`: the operation fails, hangs or answers
   * wrongly. With `carriedOut` it takes effect first, and only its answer is lost.
   */
  api.open.post('/standin/faults', ({ body }) => {
    world.faults.push({
      method: text(body.method).toUpperCase() || 'GET',
      path: text(body.path),
      times: whole(body.times) ?? 1,
      carriedOut: body.carriedOut === true,
      delay: whole(body.delay),
      answer: body.answer,
      status: whole(body.status),
      code: whole(body.code),
      message: text(body.message) || undefined,
    });
  });

  /** `{ who }`: a token pair of that user, without a password. */
  api.open.post('/standin/sessions', ({ body }) => world.sessions.start(who(body.who)));

  /** `{ who, method, path, body }`: sends the request as that user, and returns the operation's response. */
  api.open.post('/standin/act', async ({ body }) => {
    const { access_token } = world.sessions.start(who(body.who));
    const answer = await api.web.request(text(body.path), {
      method: text(body.method) || 'POST',
      headers: { authorization: `Bearer ${access_token}` },
      ...(body.body !== undefined && { body: JSON.stringify(body.body) }),
    });
    const { code, message, data } = (await answer.json()) as { code: number; message: string; data: unknown };
    if (code !== 0) throw new Refusal(message, { status: answer.status, code });
    return data;
  });

  /** `{ who, approved, reason }`: decides that user's application as a companion. */
  api.open.post('/standin/companion-applications', ({ body }) => {
    const user = who(body.who);
    const coach = world.coaches.find((one) => one.user === user);
    if (!coach) throw new Refusal('没有这份入驻申请', { status: 404 });
    decideApplication(world, coach, { approved: body.approved === true, reason: text(body.reason) });
  });

  /** `{ who, paid, reason }`: pays or refuses that user's oldest open withdrawal. */
  api.open.post('/standin/withdrawals', ({ body }) => {
    const user = who(body.who);
    const withdrawal = world.withdrawals.findLast((one) => one.user === user && one.status === 0);
    if (!withdrawal) throw new Refusal('没有待审核的提现', { status: 404 });
    Object.assign(withdrawal, body.paid === true ? { status: 1 } : { status: 2, reject_reason: text(body.reason) });
  });

  /** `{ bounty, refund, reason }`: decides the dispute of the bounty with that id, and moves its money. */
  api.open.post('/standin/arbitrations', ({ body }) => {
    const bounty = world.bounties.find(({ id }) => id === whole(body.bounty));
    if (bounty?.dispute?.status !== 0) throw new Refusal('没有待裁决的仲裁', { status: 404 });
    decideArbitration(world, bounty, { refund: body.refund === true, reason: text(body.reason) });
  });

  /** `{ who, points, reason }`: deducts credit. */
  api.open.post('/standin/penalties', ({ body }) => {
    const reason = text(body.reason) || '举报核实';
    changeCredit(world, who(body.who), { kind: 'penalty', reason, delta: -(whole(body.points) ?? 10) });
  });

  /** `{ to, title, content, … }`: a card of the system account. */
  api.open.post('/standin/notices', ({ body: { to, ...notice } }) => {
    notify(world, who(to), { title: '系统通知', content: '有一条新通知', ...notice });
  });

  /** `{ who, online, energy, tasks }`: puts a user online or offline, gives points, marks daily tasks as done. */
  api.open.post('/standin/users', ({ body }) => {
    const user = who(body.who);
    if (typeof body.online === 'boolean') user.seen_at = body.online ? Number.POSITIVE_INFINITY : 0;
    if (whole(body.energy)) giveEnergy(user, whole(body.energy) ?? 0, 'admin_adjust', '');
    for (const task of list(body.tasks)) user.tasks_done.add(text(task));
    return { user_id: user.id };
  });
});
