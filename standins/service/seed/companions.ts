import { picture } from '../art/picture.ts';
import { addOrder, type Coach, OrderStatus } from '../marketplace.ts';
import { named } from '../people.ts';
import type { User, World } from '../world.ts';

type Plan = [name: string, city: string, games: [game: string, rank: string, yuan: number][], about: string];

const COMPANIONS: Plan[] = [
  ['橘子汽水', '广州', [['英雄联盟', '大师', 35]], '辅助和中单都行，会指挥，不压力。'],
  [
    '柚子茶',
    '南宁',
    [
      ['无畏契约', '不朽', 45],
      ['英雄联盟', '铂金', 25],
    ],
    '声音小，枪法大。教身法也教道具。',
  ],
  ['阿飞', '成都', [['英雄联盟', '宗师', 50]], '打野位，带你看懂节奏。'],
  ['丁满', '长沙', [['三角洲行动', '黑鹰', 40]], '护航五百局，不抢包。'],
  [
    '老猫',
    '沈阳',
    [
      ['绝地求生', '钻石', 30],
      ['Apex英雄', '铂金', 30],
    ],
    '十年老玩家，耐心教新人。',
  ],
  ['十一', '武汉', [['永劫无间', '修罗', 38]], '振刀手把手。'],
  [
    '青柠',
    '重庆',
    [
      ['英雄联盟', '翡翠', 28],
      ['无畏契约', '钻石', 32],
    ],
    '连麦聊天也可以。',
  ],
  ['墨鱼', '杭州', [['Apex英雄', '大师', 42]], '固排三年，报点清楚。'],
  ['半糖', '深圳', [['三角洲行动', '钻石', 33]], '娱乐为主，输了请奶茶。'],
  ['海盐', '青岛', [['绝地求生', '铂金', 22]], '晚上十点以后在线。'],
];

export function addCompanions(world: World): void {
  for (const [index, [name, city, games, description]] of COMPANIONS.entries()) {
    const user = named(world, name);
    const coach: Coach = {
      id: 501 + index,
      user,
      status: 1,
      reject_reason: '',
      // The first one signs in himself, and sends his own heartbeat.
      presence_state: index === 0 || index % 4 === 3 ? 'resting' : 'accepting',
      beat_at: index === 0 ? 0 : Number.POSITIVE_INFINITY,
      city,
      game_profiles: games.map(([game, rank, yuan]) => ({
        game,
        rank,
        description,
        service_type: index % 2 ? '陪玩上分,技术教学' : '陪玩上分,娱乐陪玩',
        price_hour: yuan * 100,
        price_game: Math.round(yuan * 0.6) * 100,
        availability: '每天 20:00-24:00',
        region: '全区服',
      })),
      photos: [0, 1, 2].map((shot) => picture.portrait(user.id, user.gender, shot)),
      voice_intro_key: '',
      voice_intro_duration: 0,
      recent_views: 40 + index * 13,
    };
    world.coaches.push(coach);
    const praise = ['很有耐心，下次还来', '一晚上上了两段', '', '声音好听，技术也好', '迟到了五分钟，其他都好'];
    for (const [place, text] of praise.slice(0, 2 + (index % 4)).entries()) {
      const customer =
        place === 0 && index === 1 ? named(world, '夜航船') : (world.users.get(2001 + index * 9 + place) as User);
      const [profile] = coach.game_profiles;
      const booked = { game: profile?.game ?? '', service_type: '陪玩上分', duration: 1 + (place % 3) };
      const order = addOrder(world, customer, coach, booked);
      const at = Date.now() - (place + index + 1) * 90_000_000;
      const score = text.startsWith('迟到') ? 4 : 5;
      Object.assign(order, {
        status: OrderStatus.Completed,
        created_at: at,
        payment_started_at: at + 30_000,
        paid_at: at + 60_000,
        start_time: at + 300_000,
        end_time: at + 300_000 + order.duration * 3_600_000,
        settled_at: at + 20_000_000,
        review: { score, text, reply: place === 0 ? '谢谢老板，随时开黑！' : '', at: at + 21_000_000 },
      });
    }
  }
}
