/*
 * Seeds bounties in varied stages of their life. Fixed rows of text go through publish, which adds
 * the bounty and its applicants, and bringTo then moves a bounty to a status and adds what that
 * status needs: a selected application, a review or a dispute. Both find people by nickname or by
 * their place in world.users, so the people must be seeded first. The first account is put on both
 * sides, as publisher and as applicant.
 */
import { picture } from '../art/picture.ts';
import {
  addApplication,
  addBounty,
  addDispute,
  addReview,
  type Bounty,
  BountyStatus,
  Escrow,
} from '../rules/bounties.ts';
import { DAY } from '../rules/credit.ts';
import { named } from '../rules/people.ts';
import type { User, World } from '../world.ts';

const { Open, Closed, Completed, Selected, Active, Arbitration } = BountyStatus;

/**
 * The last element is in whole yuan; publish turns it into cents, so 120 becomes a reward_amount
 * of 12,000.
 */
type Task = [title: string, game: string, type: string, target: string, time: string, yuan: number];

const HALL: [publisher: string, ...Task][] = [
  ['小满', '周末前帮我上钻石', '英雄联盟', '陪玩上分', '钻石', '今天 20:00 后', 120],
  ['初七', '教我打机密航天', '三角洲行动', '技术教学', '', '明天下午', 60],
  ['麦芽糖', '练一晚上道具点位', '无畏契约', '技术教学', '铂金', '今天 22:00', 80],
  ['陈皮', '双排吃鸡，要会开车', '绝地求生', '陪玩上分', '', '明天晚上', 50],
  ['二两', '找人一起打天人之战', '永劫无间', '陪玩上分', '陨星', '今天', 45],
  ['南瓜', '差三颗星，急', '英雄联盟', '陪玩上分', '翡翠', '今天', 66],
];

/** For each status: a task that the first account published, and one of the other player to which it applied. */
const OWN: [BountyStatus, other: string, published: Task, applied: string][] = [
  [Closed, '南瓜', ['周五晚上缺个指挥', 'Apex英雄', '陪玩上分', '', '时间另约', 40], '三排缺一，来个会报点的'],
  [Completed, '老猫', ['带我练压枪', '绝地求生', '技术教学', '', '明天下午', 88], '复盘两局决赛圈'],
  [Arbitration, '墨鱼', ['赛季末保住大师', 'Apex英雄', '陪玩上分', '大师以上', '今天', 200], '两晚冲上猎杀'],
  [Active, '丁满', ['护航五局，不抢包', '三角洲行动', '陪玩上分', '', '今天 20:00–23:00', 75], '零号大坝跑图'],
  [Selected, '柚子茶', ['纠正我的预瞄', '无畏契约', '技术教学', '黄金–铂金', '明天晚上', 60], '找个哨位固定队友'],
  [Open, '阿飞', ['中野双排冲钻石', '英雄联盟', '陪玩上分', '钻石Ⅳ–钻石Ⅰ', '今天 21:00 后', 150], '教我中单游走'],
];

/**
 * Applicants take these in turn by place, so the third, seventh and so on apply without a message.
 */
const MESSAGES = ['我可以，现在就有空。', '这个段位打过几百局，全程开麦，不压力队友。', '', '晚上八点以后都在线。'];

/**
 * The hall's bounties are 801…. The first account's are 810 + status, those it applied to 820 + status; 816 is older
 * than escrow and 817 a decided dispute. Their money has moved already, so no balance changes here.
 */
export function addBounties(world: World): void {
  const me = named(world, '夜航船');
  // Map order is the order of adding, so this skips the first eight named people, among them both
  // sign-in accounts. The first account therefore applies only where it is added by name.
  const crowd = [...world.users.values()].slice(8);

  // The deadline is three days after creation: a bounty 1.5 days old has 1.5 days left, while one
  // 7 days old closed to applications 4 days ago.
  const publish = (id: number, publisher: User, task: Task, daysOld: number, applicants: number) => {
    const [title, game, service_type, target_rank, expected_time, yuan] = task;
    const bounty = addBounty(world, publisher, {
      ...{ id, title, game, service_type, target_rank, expected_time },
      description: '语气好一点就行，其他按约定来。',
      region: '全区服 / 全区服',
      reward_amount: yuan * 100,
      created_at: new Date(Date.now() - daysOld * DAY).toISOString(),
      application_deadline: new Date(Date.now() + (3 - daysOld) * DAY).toISOString(),
    });
    // The last digit of the id shifts the start, so neighbouring bounties get different first
    // applicants: 803 starts three people further on than 800 would.
    const others = crowd.slice(id % 10).filter((user) => user !== publisher);
    for (const [place, user] of others.slice(0, applicants).entries()) {
      addApplication(world, bounty, user, MESSAGES[place % MESSAGES.length] ?? '', bounty.created_at);
    }
    return bounty;
  };

  // Reuses the player's application if the player is among the applicants already, so that nobody
  // applies twice. A closed bounty gets its escrow back and selects no one; an open one keeps its
  // escrow status.
  const bringTo = (status: BountyStatus, bounty: Bounty, player: User) => {
    const { applications, publisher, created_at, game } = bounty;
    const application =
      applications.find(({ user }) => user === player) ??
      addApplication(world, bounty, player, '时间合适，随时可以开始。', created_at);
    bounty.status = status;
    if (status === Closed) bounty.escrow_status = Escrow.Returned;
    else if (status !== Open) bounty.selected = application;
    if (status === Completed) {
      bounty.escrow_status = Escrow.Settled;
      addReview(world, bounty, player === me ? publisher : player, 5, '准时上线，沟通很顺畅。');
    }
    if (status === Arbitration) {
      addDispute(world, bounty, '约好打满三个小时，对方中途离开，之后没有回复消息。').evidence.push(
        { id: world.nextId(), user: publisher, object_key: picture.scene(game, 1), note: '当晚的对局记录' },
        { id: world.nextId(), user: player, object_key: picture.scene(game, 2), note: '' },
      );
    }
    return bounty;
  };

  // Completing it first selects the player and adds the review. The escrow status that this sets
  // must then be overwritten, so the order matters.
  const old = publish(816, me, ['一起通关新手副本', '怪物猎人', '陪玩上分', '', '', 30], 200, 1);
  Object.assign(bringTo(Completed, old, named(world, '石头')), {
    escrow_status: Escrow.None,
    application_deadline: '',
  });

  // Goes through arbitration because closing directly would neither select an application nor
  // create a dispute. Only the status, the escrow and the decision are changed afterwards.
  const decided = publish(817, me, ['陪练振刀一小时', '永劫无间', '技术教学', '', '今天', 50], 20, 1);
  bringTo(Arbitration, decided, named(world, '十一'));
  Object.assign(decided, { status: Closed, escrow_status: Escrow.Returned });
  Object.assign(decided.dispute ?? {}, { status: 1, decision: 'refund', decision_reason: '接单者未按约定完成服务。' });

  // The first account applies here, but another player is selected, which gives it an application
  // that was not chosen.
  const lost = publish(826, named(world, '团子'), ['四排缺一个狙击手', '绝地求生', '陪玩上分', '', '今天', 35], 9, 2);
  addApplication(world, lost, me, '', lost.created_at);
  bringTo(Completed, lost, named(world, '风筝'));

  // The place sets the age, from 7 days for the closed pair down to 2 days for the open pair,
  // whose deadline is still a day ahead.
  for (const [place, [status, name, task, applied]] of OWN.entries()) {
    // Drops the published title, so that the bounty applied to has another title but the same
    // game, type, rank, time and reward.
    const [other, daysOld, [, ...terms]] = [named(world, name), 7 - place, task];
    bringTo(status, publish(810 + status, me, task, daysOld, status === Open ? 24 : 2), other);
    bringTo(status, publish(820 + status, other, [applied, ...terms], daysOld, 2), me);
  }
  for (const [place, [name, ...task]] of HALL.entries()) {
    // Ages run from 1.5 days down to 0.25 and applicants from 2 up to 7, so later rows are newer
    // and busier.
    publish(801 + place, named(world, name), task, 1.5 - place / 4, 2 + place);
  }
}
