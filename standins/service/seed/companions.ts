/*
 * Seeds the companions, each with a profile, photos, perhaps a voice intro, and a history of
 * completed orders. Ten are written out and eighteen are computed from members of the crowd; both
 * kinds become a Plan and take the same path through addCompanions. The index in that joint list
 * decides nearly all variation, so moving an entry changes ids, presence, photos and orders. The
 * people must exist already, as companions and customers are looked up.
 */
import { picture } from '../art/picture.ts';
import { addOrder, type Coach, OrderStatus } from '../rules/marketplace.ts';
import { named } from '../rules/people.ts';
import type { User, World } from '../world.ts';

/**
 * Prices are in whole yuan an hour; addCompanions derives the price in cents for an hour and for a
 * single game.
 */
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

/** Further companions, out of the crowd: each takes the next city, and one more game than the one before. */
const CITIES = '上海 北京 南京 西安 厦门 苏州 天津 昆明 合肥'.split(' ');
const GAMES = ['英雄联盟', '无畏契约', '三角洲行动', '永劫无间', '绝地求生', 'Apex英雄', '反恐精英2'];
const RANKS = ['铂金', '钻石', '大师'];
const ABOUT = [
  '全能补位，输赢都不甩锅。',
  '下班就上线，喜欢带新人。',
  '',
  '打完陪你复盘，问题讲到懂。',
  '话多不冷场，唱歌也可以。',
  '前青训选手，专治卡段位。',
];
const FURTHER = 18;

/**
 * The number of games cycles through 1, 2 and 3, except that index 7 gets six. GAMES has seven
 * entries, so even six in a row are distinct. Prices fall between 20 and 64 yuan: index 7 starts
 * at 20 + 49 % 45 = 24.
 */
function furtherCompanion(world: World, index: number): Plan {
  const games = Array.from({ length: index === 7 ? 6 : 1 + (index % 3) }, (_, place): Plan[2][number] => [
    GAMES[(index + place) % GAMES.length] as string,
    RANKS[(index + place) % RANKS.length] as string,
    20 + ((index * 7 + place * 5) % 45),
  ]);
  // The ids rise strictly from 2272 to 2461, so no person is taken twice and all lie within the
  // crowd's 2001 to 2500. The cast relies on that range.
  const { nickname } = world.users.get(2272 + index * 11 + (index % 3)) as User;
  return [nickname, CITIES[index % CITIES.length] as string, games, ABOUT[index % ABOUT.length] as string];
}

/**
 * Newest first. Histories take a slice from the front, so the low scores at the end appear only
 * for companions with many orders.
 */
const REVIEWS: [score: number, text: string][] = [
  [5, '很有耐心，下次还来'],
  [5, '一晚上上了两段'],
  [5, ''],
  [5, '声音好听，技术也好'],
  [4, '迟到了五分钟，其他都好'],
  [3, '技术还行，就是话有点少'],
  [1, '中途掉线两次，体验不好'],
  [2, '和介绍的段位有差距'],
];

/** A few seconds of humming, as an 8-bit WAV file. */
function hum(seconds: number): Uint8Array<ArrayBuffer> {
  const rate = 8000;
  const samples = seconds * rate;
  // A WAV header takes 44 bytes, and each sample one more.
  const file = Buffer.alloc(44 + samples);
  // The spaces reserve room for the numbers written below; the one after "fmt" stays, as it
  // belongs to that four-letter chunk name.
  file.write('RIFF    WAVEfmt                     data');
  for (const [at, value] of [
    [4, 36 + samples],
    [16, 16],
    // PCM in one channel.
    [20, 0x1_0001],
    [24, rate],
    [28, rate],
    // One byte a sample, of eight bits.
    [32, 0x8_0001],
    [40, samples],
  ] as const) {
    // WAV numbers are little-endian, so one 32-bit write can fill two adjacent 16-bit fields, with
    // the low half first.
    file.writeUInt32LE(value, at);
  }
  for (let at = 0; at < samples; at += 1) {
    const time = at / rate;
    // The pitch changes every half second, between 220 and 440 Hz. For 5 seconds the steps begin
    // 0, 5, 3, 1, 6, 4, 2; a multiple of 7 seconds would stay on one note.
    const pitch = 220 * 2 ** (((Math.floor(time * 2) * seconds) % 7) / 6);
    // Samples are unsigned, with silence at 128. The squared sine falls to zero every half second,
    // just when the pitch changes, so the notes join without a click.
    file[44 + at] = 128 + 30 * Math.sin(2 * Math.PI * pitch * time) * Math.sin(2 * Math.PI * time) ** 2;
  }
  return new Uint8Array(file);
}

/**
 * Companions with the same duration share one file, which is made only for the first of them.
 */
function voiceIntro(world: World, seconds: number) {
  const voice_intro_key = `coach_voice/hum-${seconds}.wav`;
  if (!world.files.has(voice_intro_key)) world.files.set(voice_intro_key, { type: 'audio/wav', bytes: hum(seconds) });
  return { voice_intro_key, voice_intro_duration: seconds };
}

function addPastOrders(world: World, coach: Coach, index: number): void {
  // Index 1 gets every review, the other written-out companions 2 to 5, and the computed ones 0 to
  // 7: index 16 has no orders at all.
  const count = index === 1 ? REVIEWS.length : index < COMPANIONS.length ? 2 + (index % 4) : index % 8;
  // The oldest first: each new order goes to the front.
  for (const [place, [score, text]] of [...REVIEWS.slice(0, count).entries()].reverse()) {
    const isOwn = place === 0 && index === 1;
    // Customer ids stay below 2272, where the computed companions begin, so none of those orders
    // from another.
    const customer = isOwn ? named(world, '夜航船') : (world.users.get(2001 + index * 9 + place) as User);
    const booked = { game: coach.game_profiles[0]?.game ?? '', service_type: '陪玩上分', duration: 1 + (place % 3) };
    const order = addOrder(world, customer, coach, booked);
    // Steps of 25 hours: place 0 is the newest order, and a higher index moves the whole history
    // further back.
    const at = Date.now() - (place + index + 1) * 90_000_000;
    // Replaces what addOrder set with a finished timeline. The longest order ends 3 hours and 5
    // minutes after creation, before settlement at about 5.5 hours, and the review follows
    // settlement. Since settled_at is set and the status is completed, settledIncome counts these
    // orders.
    Object.assign(order, {
      status: OrderStatus.Completed,
      // A member's discount.
      ...(isOwn && { real_pay: Math.round(order.total_amount * 0.9) }),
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

export function addCompanions(world: World): void {
  const plans = [...COMPANIONS, ...Array.from({ length: FURTHER }, (_, index) => furtherCompanion(world, index))];
  for (const [index, [name, city, games, description]] of plans.entries()) {
    const user = named(world, name);
    // Presence is resting for index 0 and for 3, 11, 19 and so on, away for 7, 15 and 23, and
    // accepting otherwise. An infinite beat_at keeps a heartbeat from ever growing old. A single
    // game costs 60 percent of an hour, rounded to whole yuan before the change to cents: 22 yuan
    // gives 13.2, then 13, then 1300.
    const coach: Coach = {
      id: 501 + index,
      user,
      status: 1,
      reject_reason: '',
      // The first one is a sign-in account, and sends its own heartbeat.
      presence_state: index === 0 || index % 4 === 3 ? (index % 8 === 7 ? 'away' : 'resting') : 'accepting',
      beat_at: index === 0 ? 0 : Number.POSITIVE_INFINITY,
      city,
      game_profiles: games.map(([game, rank, yuan]) => ({
        game,
        rank,
        description,
        service_type: index % 2 ? '陪玩上分,技术教学,单局带飞' : '陪玩上分,娱乐陪玩',
        price_hour: yuan * 100,
        price_game: Math.round(yuan * 0.6) * 100,
        availability: '每天 20:00-24:00',
        region: '全区服',
      })),
      photos: index % 7 === 6 ? [] : [0, 1, 2].map((shot) => picture.portrait(user.id, user.gender, shot)),
      ...(index % 3 === 0 ? { voice_intro_key: '', voice_intro_duration: 0 } : voiceIntro(world, 4 + (index % 3))),
      recent_views: 40 + index * 13,
    };
    world.coaches.push(coach);
    addPastOrders(world, coach, index);
  }
}
