import { named } from '../people.ts';
import { addRoom } from '../rooms.ts';
import type { World } from '../world.ts';

type Plan = [
  name: string,
  game: string,
  tags: string[],
  limit: number,
  people: string[],
  about: string,
  password?: string,
];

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
];

export function addRooms(world: World): void {
  for (const [room_name, gameName, tags, max_players, people, description, password = ''] of ROOMS) {
    const game = world.games.find((one) => one.name === gameName);
    const guild = [...world.guilds.values()].find((one) => one.is_official && one.game_id === game?.id);
    const members = people.map((name) => named(world, name));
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
    for (const member of members) room.members.set(member.id, true);
  }
}
