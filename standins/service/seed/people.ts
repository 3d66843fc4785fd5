/*
 * Seeds the users, and keeps the sign-in accounts that go with some of them. addPeople adds the
 * named people, then a generated crowd, and then gives the two main accounts their friends, money,
 * energy history and requests. Ids come from positions, and other seeders rely on both ids and
 * nicknames. The games must be there first, for the activity icons. Customer service is separate,
 * so that it can be added after the guilds.
 */
import { defaultSettings } from '../../../bridge/settings.ts';
import { picture } from '../art/picture.ts';
import { giveEnergy } from '../rules/energy.ts';
import { addUser, befriend, named } from '../rules/people.ts';
import type { Activity, User, World } from '../world.ts';

const PASSWORD = 'zovo1234';

/**
 * The nickname ties an account to its row in PEOPLE. If they differ, the person is added with a
 * generated phone number and the account cannot be matched.
 */
interface Account {
  phone: string;
  password: string;
  nickname: string;
}

/** The seeded sign-in accounts. */
export const accounts: [Account, Account] = [
  { phone: '13800000001', password: PASSWORD, nickname: '夜航船' },
  { phone: '13800000002', password: PASSWORD, nickname: '橘子汽水' },
];

/** The WeChat account that is bound to a user already. */
export const KNOWN_WECHAT = 'wechat-known';

/** An account whose access tokens live two seconds. */
export const hastyAccount = { phone: '13800000003', password: PASSWORD, nickname: '快闪' };

/** An account with two guilds of 300 channels, for measurements. */
export const vastAccount = { phone: '13800000004', password: PASSWORD, nickname: '站长' };

/**
 * An absent or empty detail leaves the key out altogether.
 */
const plays = (name: string, detail?: string): Activity => ({ type: 'playing', name, ...(detail && { detail }) });
const hears = (name: string, detail: string): Activity => ({ type: 'listening', name, detail });

/**
 * The last element combines presence and activity: an activity means online and busy with it, and
 * nothing means online and idle.
 */
type Person = [name: string, gender: User['gender'], place: string, bio: string, now?: 'away' | 'offline' | Activity];

/**
 * The order gives the ids from 1001 on. The bounty seeder also skips the first eight rows by
 * position, so new people belong at the end.
 */
const PEOPLE: Person[] = [
  ['夜航船', 'male', '浙江', '白天写代码，晚上打中单。', 'offline'],
  ['七喜', 'female', '福建', '只玩大乱斗。', 'offline'],
  ['橘子汽水', 'female', '广东', '峡谷夜猫子的管家，八点以后都在。', plays('英雄联盟', '排位赛 · 第 18 分钟')],
  ['阿飞', 'male', '四川', '打野位，脾气好，输了也不喷。', hears('晴天', '单曲循环')],
  ['北风', 'male', '黑龙江', '上单孤儿，求带。', 'offline'],
  ['小满', 'female', '江苏', '会开车的辅助。', 'away'],
  ['快闪', 'unknown', '北京', '', 'offline'],
  ['站长', 'unknown', '北京', '', 'offline'],
  ['丁满', 'male', '湖南', '三角洲护航五百局，不抢包。', plays('三角洲行动', '烽火地带')],
  ['柚子茶', 'female', '广西', '声音小，枪法大。', plays('无畏契约', '竞技模式')],
  ['老白', 'male', '陕西', '从 1.6 打到现在。', plays('反恐精英2')],
  ['雾岛', 'unknown', '山东', '独立游戏爱好者，什么都玩一点。', plays('星露谷物语', '第三年 · 秋')],
  ['南瓜', 'female', '云南', '周末在线，欢迎拼车。'],
  ['十一', 'male', '湖北', '振刀全靠猜。', plays('永劫无间', '天人之战')],
  ['麦芽糖', 'female', '上海', '加班人，十点后上线。', 'away'],
  ['石头', 'male', '河北', '沉默的输出。'],
  ['鲸落', 'female', '海南', '挂机听歌频道常驻。', hears('海边的下午', '轻音乐')],
  ['可乐不加冰', 'male', '天津', '开黑吗，差一个。', plays('英雄联盟', '大乱斗')],
  ['青柠', 'female', '重庆', '声控慎加。'],
  ['老猫', 'male', '辽宁', '十年老玩家，教新人。', plays('绝地求生', '艾伦格')],
  ['团子', 'female', '安徽', '今天也要吃鸡。', plays('绝地求生', '艾伦格')],
  ['风筝', 'male', '江西', '固定队招人中。'],
  ['初七', 'female', '甘肃', '新手，请多关照。', 'offline'],
  ['半糖', 'female', '广东', '奶茶三分糖，打人七分狠。'],
  ['陈皮', 'male', '广东', '煲汤间隙来一把。', 'away'],
  ['墨鱼', 'male', '浙江', 'Apex 大师守门员。', plays('Apex英雄', '排位赛')],
  ['豆沙包', 'female', '河南', '农场第五年了。', plays('星露谷物语', '联机农场')],
  ['远山', 'male', '贵州', '网络不好，见谅。', 'offline'],
  ['海盐', 'female', '山东', '白天睡觉，晚上复活。'],
  ['二两', 'male', '四川', '火锅局优先。', 'offline'],
  ['秋刀鱼', 'male', '台湾', '跨海开黑，延迟八十。'],
];

/**
 * Every first part is joined to every second part: 25 times 20 gives 500 nicknames. Repeating a
 * word would create duplicates, and people are looked up by nickname.
 */
const FIRST =
  '深夜 迷路 佛系 暴躁 摸鱼 闪现 满血 慢热 隔壁 失眠 野区 高地 冬眠 橙色 第五个 早睡 路过 熬汤 靠谱 南方 北方 不会飞的 退休 满级 新来'.split(
    ' ',
  );
const SECOND =
  '小熊 阿姨 打野 队长 学长 企鹅 番茄 指挥 狙击手 辅助 海豹 山羊 汽水 松鼠 老六 裁缝 船长 邻居 书生 鸽子'.split(' ');

/** The named ones first, then a crowd that fills the larger guilds; most are online. */
export function addPeople(world: World): void {
  PEOPLE.forEach(([nickname, gender, ip_location, bio, now], index) => {
    const account = [...accounts, hastyAccount, vastAccount].find((one) => one.nickname === nickname);
    const activity = typeof now === 'object' ? now : null;
    // Needs the seeded games. A song matches no game, so listening activities get no icon.
    const icon = world.games.find((game) => game.name === activity?.name)?.icon_url;
    // Offline people still have the status online; what sets them apart is seen_at, which is 0 for
    // them and infinite for the others. The short token life is matched by object identity, so it
    // applies to that one account only.
    addUser(world, {
      id: 1001 + index,
      nickname,
      gender,
      ip_location,
      bio,
      ...(['北风', '初七', '远山'].includes(nickname) && { avatar: '' }),
      cover: index % 3 === 0 ? picture.scene(activity?.name ?? nickname, index) : '',
      status: now === 'away' ? 'away' : 'online',
      seen_at: now === 'offline' ? 0 : Number.POSITIVE_INFINITY,
      activity: activity && { ...activity, ...(icon && { icon }) },
      phone: account?.phone ?? `1390000${1001 + index}`,
      password: account?.password ?? PASSWORD,
      ...(account === hastyAccount && { token_seconds: 2 }),
    });
  });
  for (const [index, first] of FIRST.entries()) {
    for (const [place, second] of SECOND.entries()) {
      // Runs without gaps from 2001 to 2500, as 2001 + 24 * 20 + 19 = 2500. Id 2005 is offline,
      // like every fifth, and multiples of 23 have no avatar.
      const id = 2001 + index * SECOND.length + place;
      addUser(world, {
        id,
        nickname: `${first}${second}`,
        ...(id % 23 === 0 && { avatar: '' }),
        gender: id % 2 ? 'male' : 'female',
        seen_at: id % 5 ? Number.POSITIVE_INFINITY : 0,
      });
    }
  }
  const [me, host] = [named(world, '夜航船'), named(world, '橘子汽水')];
  for (const name of ['橘子汽水', '阿飞', '北风', '七喜', '丁满', '柚子茶', '鲸落', '老猫'])
    befriend(me, named(world, name));
  for (const name of ['阿飞', '小满', '可乐不加冰', '南瓜']) befriend(host, named(world, name));
  // In cents, so 500 yuan each.
  for (const user of [me, host]) user.balance = 50_000;
  // All other users have two hours of acceleration.
  for (const [name, seconds] of Object.entries({ 阿飞: 70, 北风: 0, 老猫: -1 }))
    named(world, name).accelerator_seconds = seconds;
  host.wechat = KNOWN_WECHAT;
  me.notes.set(named(world, '丁满').id, '护航丁哥');
  // Goes from the oldest day to today, so that history is added in order of time; the extra hour
  // keeps even today's entry in the past. For each account 24 logins give 2,400 and eight team
  // plays 1,200, while the two adjustments cancel out, which makes 3,600.
  for (let day = 23; day >= 0; day--) {
    const at = new Date(Date.now() - day * 86_400_000 - 3_600_000);
    for (const user of [me, host]) {
      giveEnergy(user, 100, 'login', '', at);
      if (day % 3 === 1) giveEnergy(user, 150, 'team_play', '', at);
      if (day === 2) giveEnergy(user, 200, 'admin_adjust', '管理员手动调整：活动补偿', at);
      if (day === 1) giveEnergy(user, -200, 'admin_adjust', '管理员手动调整：重复发放收回', at);
    }
  }
  me.tasks_done.add('first-game');
  me.blocked.add(named(world, '远山').id);
  // Both senders are strangers to this account in the friendships above, so the requests are
  // really pending.
  world.friendRequests.push({ from: named(world, '小满').id, to: me.id, created_at: Date.now() - 3_600_000 });
  world.friendRequests.push({ from: named(world, '青柠').id, to: me.id, created_at: Date.now() - 86_400_000 });
}

/**
 * The id comes from the bridge's default settings as text and is converted, since users are keyed
 * by number. Taking it from there keeps both sides on the same account.
 */
export function addCustomerService(world: World): void {
  addUser(world, {
    id: Number(defaultSettings.CUSTOMER_SERVICE_USER_ID),
    nickname: 'Zovo客服',
    bio: '每天 09:00-24:00 在线。',
    seen_at: Number.POSITIVE_INFINITY,
  });
}
