/*
 * Fills the world with rooms from two fixed tables. Both go through the same loop, which resolves
 * the game, guild and people of a row by name and passes a complete record to `addRoom`; the
 * tables differ in how the guild is found. Games and guilds must be in the world beforehand,
 * because a row that lacks either is skipped without an error.
 */
import { named } from '../rules/people.ts';
import { addRoom } from '../rules/rooms.ts';
import type { Guild, World } from '../world.ts';

/**
 * The first of `people` becomes the owner. Without a `password` the room gets an empty one.
 */
type Plan = [
  name: string,
  game: string,
  tags: string[],
  limit: number,
  people: string[],
  about: string,
  password?: string,
];

/**
 * The service's tests look up two rows by name: 三排来个振刀王, whose three people fill its limit of 3,
 * and 熟人局 with its password.
 */
const ROOMS: Plan[] = [
  [
    '五排上分，缺辅助',
    '英雄联盟',
    ['排位赛', '五排', '上分'],
    5,
    ['橘子汽水', '可乐不加冰', '南瓜'],
    '艾欧尼亚，白金往上，开麦。',
  ],
  ['机密航天，稳健打法', '三角洲行动', ['机密航天', '摸金'], 3, ['丁满', '石头'], '不抢包，能撤就撤。'],
  ['黄金局，不压力', '无畏契约', ['竞技模式', '黄金局'], 5, ['柚子茶'], '输了也开心，来个会烟的。'],
  ['三排来个振刀王', '永劫无间', ['三排', '排位赛'], 3, ['十一', '风筝', '半糖'], '满员了，等位可以旁听。'],
  ['艾伦格 TPP 四排上车', '绝地求生', ['艾伦格', 'TPP（第三人称）'], 4, ['老猫', '团子'], '落地喝茶，决赛圈再说。'],
  ['大乱斗，随便玩玩', '英雄联盟', ['大乱斗', '娱乐'], 5, ['七喜', '海盐'], ''],
  ['双排上钻，今晚必上', '英雄联盟', ['双排', '上分'], 2, ['北风'], '我上单，来个打野。'],
  ['新手护航，包教包会', '三角洲行动', ['护航', '新手友好'], 3, ['雾岛'], '第一次玩也没关系。'],
  ['优先排位，五缺二', '反恐精英2', ['优先排位', '五排'], 5, ['老白', '二两', '秋刀鱼'], '报点清楚就行。'],
  ['固排招一', 'Apex英雄', ['三排', '排位赛', '固排'], 3, ['墨鱼', '青柠'], '大师段位，每晚九点到十二点。'],
  ['熟人局', '无畏契约', ['极速模式'], 5, ['麦芽糖', '陈皮'], '有密码，问群里要。', '1234'],
  ['全面战场开坦克', '三角洲行动', ['全面战场'], 3, ['初七'], '我开车，你修车。'],
  ['地图轮换四排开黑', '绝地求生', ['艾伦格', '米拉玛', '经典模式'], 4, ['远山', '豆沙包'], ''],
  ['振刀练习，互相喂招', '永劫无间', ['振刀练习'], 3, ['鲸落'], '不打排位，纯练习。'],
  ['死斗热身十分钟', '反恐精英2', ['死斗热身', '休闲'], 5, ['小满'], '热身完再看要不要排。'],
  // The lobby lists a single game's rooms only when there are at least ten.
  [
    '白金五排缺烟位',
    '无畏契约',
    ['竞技模式', '五排', '上分'],
    5,
    ['深夜狙击手', '闪现队长', '满血辅助'],
    '会一张图的烟就行。',
  ],
  ['下班两把就睡', '无畏契约', ['极速模式', '休闲'], 5, ['早睡企鹅', '摸鱼松鼠'], '说两把就两把。'],
  ['新手互啄局', '无畏契约', ['新手友好'], 5, ['新来鸽子'], '刚过教程，一起挨打。'],
  ['钻石双排找先锋', '无畏契约', ['排位赛', '双排'], 2, ['高地指挥'], '我玩决斗，给信息就冲。'],
  ['乱斗练枪', '无畏契约', [], 5, ['暴躁番茄', '慢热山羊'], ''],
  ['只玩哨位的来', '无畏契约', ['竞技模式'], 5, ['隔壁老六'], '守包点，不前压。'],
  [
    '女生车队缺一',
    '无畏契约',
    ['五排', '娱乐'],
    5,
    ['橙色汽水', '南方阿姨', '冬眠小熊', '佛系海豹'],
    '气氛好，不红温。',
  ],
  ['跑图学点位', '无畏契约', ['自定义', '教学'], 5, ['靠谱学长'], '今晚讲进攻方的道具。'],
  ['青铜自救会', '无畏契约', ['排位赛', '上分'], 5, ['迷路书生', '路过邻居'], '目标白银，输了复盘。'],
  ['通宵车，随上随下', '无畏契约', ['竞技模式', '通宵'], 5, ['失眠船长', '熬汤裁缝'], '打到天亮为止。'],
];

const CAMPUS_ROOMS: Plan[] = [
  [
    '三号宿舍楼开荒',
    '饥荒联机版',
    ['长期档', '新手友好'],
    6,
    ['海盐', '青柠', '初七', '远山', '鲸落'],
    '活过第一个冬天就算赢。',
  ],
  ['没课的来两把', '反恐精英2', ['休闲'], 5, ['雾岛'], '下午四点前都在。'],
];

export function addRooms(world: World): void {
  const guilds = [...world.guilds.values()];
  // An unknown game passes `undefined`, which matches no guild, since `game_id` is a number or
  // null.
  addPlanned(world, ROOMS, (gameId) => guilds.find((one) => one.is_official && one.game_id === gameId));
  // Ignores the game and puts these rooms into one guild found by its exact name; a different name
  // in the guild seed would drop them silently.
  addPlanned(world, CAMPUS_ROOMS, () => guilds.find((one) => one.name === '滨江理工大学'));
}

function addPlanned(world: World, plans: Plan[], guildOf: (gameId?: number) => Guild | undefined): void {
  for (const [room_name, gameName, tags, max_players, people, description, password = ''] of plans) {
    const game = world.games.find((one) => one.name === gameName);
    const guild = guildOf(game?.id);
    const members = people.map((name) => named(world, name));
    // Undefined for a row without people, which the check below then skips.
    const [owner] = members;
    if (!game || !guild || !owner) continue;
    const room = addRoom(world, owner, {
      room_name,
      description,
      game_id: game.id,
      guild_id: guild.id,
      tags,
      max_players,
      password,
    });
    // Marks everyone as ready, the owner included. Setting an id that is already in the map keeps
    // its place in the order of arrival. Nothing here compares the count with `max_players`, so a
    // row must not list more people than its limit.
    for (const member of members) room.members.set(member.id, true);
  }
}
