/*
 * Seeds the guilds with their members, roles, channels and the people who sit in voice. addGuilds
 * turns each plan into a guild, joins members, and only then gives out roles and seats, because a
 * role is pushed onto an existing membership. The first guild gets hand-made channels and the
 * others the common furnishing. addVastGuilds builds two large guilds by loops. Games and people
 * must be seeded before.
 */
import { picture } from '../art/picture.ts';
import {
  addAnnouncements,
  addCategory,
  addChannel,
  addGuild,
  addRole,
  furnish,
  join,
  ORDINARY,
  Permission,
} from '../rules/guilds.ts';
import { named } from '../rules/people.ts';
import type { Channel, Guild, User, World } from '../world.ts';

const DAY = 86_400_000;

interface Plan {
  name: string;
  description: string;
  /**
   * Without a game, the guild has a null game_id and its cover is drawn from its own name.
   */
  game?: string;
  owner: string;
  /**
   * May be a fraction, as the official guilds halve it by position; addGuilds rounds down, so
   * 1562.5 becomes 1562.
   */
  boost: number;
  official?: boolean;
  /** How many of the crowd are members too. */
  crowd: number;
  university?: number;
}

/**
 * Position matters: it gives the ids from 101 on, and addGuilds treats several indexes specially,
 * such as 0, 1, 5, 7 and 9. Add new plans with care for those tests.
 */
const PLANS: Plan[] = [
  {
    name: '峡谷夜猫子',
    description: '晚上八点以后才醒的人。五排、大乱斗、挂机听歌，不吵架。',
    game: '英雄联盟',
    owner: '橘子汽水',
    boost: 1680,
    crowd: 0,
  },
  {
    name: '三角洲特勤队',
    description: '稳健打法，不抢包，死了也复盘。',
    game: '三角洲行动',
    owner: '丁满',
    boost: 420,
    crowd: 46,
  },
  {
    name: '瓦学弟夜校',
    description: '从青铜开始教，每晚九点开课。',
    game: '无畏契约',
    owner: '柚子茶',
    boost: 90,
    crowd: 31,
  },
  {
    name: '永劫三排馆',
    description: '振刀全靠猜，快乐全靠队友。',
    game: '永劫无间',
    owner: '十一',
    boost: 300,
    crowd: 18,
  },
  {
    name: '烽火地带情报局',
    description: '撤离点、刷新点、物价，每天更新。',
    game: '三角洲行动',
    owner: '石头',
    boost: 4200,
    crowd: 140,
  },
  {
    name: '单机慢慢玩',
    description: '不赶进度，不剧透，一起把好游戏玩完。',
    game: '双人成行',
    owner: '雾岛',
    boost: 0,
    crowd: 64,
  },
  {
    name: '独立游戏同好会',
    description: '小众，但是好玩。每周推荐一款。',
    game: '星露谷物语',
    owner: '豆沙包',
    boost: 1000,
    crowd: 88,
  },
  {
    name: '艾伦格老年活动中心',
    description: '落地先喝茶，决赛圈再说。',
    game: '绝地求生',
    owner: '老猫',
    boost: 260,
    crowd: 73,
  },
  {
    name: '滨江理工大学',
    description: '滨江理工同学的开黑社区，考试周除外。',
    owner: '半糖',
    boost: 700,
    crowd: 52,
    university: 1,
  },
  ...['英雄联盟', '三角洲行动', '无畏契约', '永劫无间', '绝地求生', '反恐精英2', 'Apex英雄'].map((game, index) => ({
    name: `${game}开黑社区`,
    description: `${game}官方开黑社区｜寻找车队，欢乐开黑，随时组队！`,
    game,
    owner: '风筝',
    boost: 100_000 / 2 ** index,
    official: true,
    crowd: 220 - index * 23,
  })),
];

/**
 * furnishHome looks these channels up by name, so a name changed here must be changed there too.
 */
const HOME_CHANNELS: [group: string, channels: Partial<Channel & { name: string }>[]][] = [
  [
    '文字频道',
    [
      { name: '闲聊大厅', topic: '聊什么都行，别吵架' },
      { name: '开黑招募', topic: '写清楚段位、位置和时间' },
    ],
  ],
  [
    '语音频道',
    [
      { name: '五排上分', type: 1, max_users: 5 },
      { name: '挂机听歌', type: 1, max_users: 20, audio_quality: 192 },
      { name: '密谈室', type: 1, max_users: 3, password: '1234' },
      { name: '赛后复盘', type: 1, max_users: 50, topic: '一个一个说，先上麦再发言' },
    ],
  ],
];

/** Adds a voice channel member who never times out. */
export function seat(channel: Channel, user: User, minutes: number, muted = false, shows?: string): void {
  // Keyed by user id, so seating someone again in the same channel replaces the earlier entry.
  channel.voice.set(user.id, {
    user_id: user.id,
    connected_at_ms: Date.now() - minutes * 60_000,
    pinged_at: Number.POSITIVE_INFINITY,
    self_mute: muted,
    self_deaf: false,
    server_mute: false,
    server_deaf: false,
    shows,
  });
}

function furnishHome(world: World, guild: Guild): void {
  for (const [group, channels] of HOME_CHANNELS) {
    const category = addCategory(world, guild, group);
    // Comes before the loop over the channels, so the announcements are added first in the text
    // category.
    if (group === '文字频道') addAnnouncements(world, guild, '公告', category.id, '服务器的规矩和活动都在这里');
    for (const channel of channels) {
      addChannel(world, guild, { ...channel, name: channel.name ?? '', category_id: category.id });
    }
  }
  // The cast hides a failed search: a misspelt name gives undefined and throws at its first use.
  const channel = (name: string) => guild.channels.find((one) => one.name === name) as Channel;
  const coach = addRole(world, guild, { name: '教练', color: '#00d3dd', hoist: true });
  guild.welcome_channel_id = channel('闲聊大厅').id;
  // The optional chaining skips someone who is not a member without any error, so the members must
  // have joined before.
  guild.members.get(named(world, '阿飞').id)?.role_ids.push(coach.id);
  seat(channel('五排上分'), named(world, '阿飞'), 42);
  seat(channel('五排上分'), named(world, '可乐不加冰'), 37, false, picture.scene('英雄联盟', 2));
  seat(channel('五排上分'), named(world, '小满'), 12, true);
  seat(channel('挂机听歌'), named(world, '鲸落'), 180, true);
  const review = channel('赛后复盘');
  const hosts = [named(world, '远山'), named(world, '海盐')];
  for (const host of hosts) seat(review, host, 25);
  seat(review, named(world, '二两'), 9, true);
  // Only the two hosts hold microphone seats; the third person in the channel is there muted,
  // without one.
  review.stage = { mode: 'host', mic_seat_user_ids: hosts.map(({ id }) => id) };
}

/** Appoints a member who manages the guild, its channels and its roles, but can neither kick nor ban. */
function appointDeputy(world: World, guild: Guild, user: User): void {
  const { manageGuild, manageChannels, manageRoles } = Permission;
  // Each permission is a bit position, so adding a power of two switches it on. This holds only
  // while ORDINARY contains none of the three, since adding a bit twice would carry into the next
  // one.
  const permissions = ORDINARY + 2 ** manageGuild + 2 ** manageChannels + 2 ** manageRoles;
  const role = addRole(world, guild, { name: '副队长', color: '#5b9dff', hoist: true, permissions });
  guild.members.get(user.id)?.role_ids.push(role.id);
}

/** Makes the user a verified student of the guild's university, and a member. */
function enrol(world: World, guild: Guild, user: User): void {
  user.university_id = guild.university_id;
  user.university_name = guild.name;
  user.university_verified = true;
  user.university_verification_status = 'verified';
  // The owner or a friend may belong to the guild already, and is then only marked as a student.
  if (!guild.members.has(user.id)) join(world, guild, user);
}

export function addGuilds(world: World): void {
  const people = [...world.users.values()];
  const crowd = people.filter((user) => user.id >= 2001);
  // Leaves out the two accounts that serve special purposes, so they join none of the planned
  // guilds.
  const friends = people.filter((user) => user.id < 2001 && !['快闪', '站长'].includes(user.nickname));
  PLANS.forEach((plan, index) => {
    const guild = addGuild(world, named(world, plan.owner), {
      id: String(101 + index),
      name: plan.name,
      description: plan.description,
      // One guild keeps the built-in cover and one the built-in icon. The official ones are shown side by side: they
      // share one variant, so that their times of day differ as their games' do.
      cover_image: index === 5 ? '' : picture.scene(plan.game ?? plan.name, plan.official ? 1 : index + 1),
      ...(index === 7 && { avatar: '' }),
      sid: String(index < 3 ? 8800 + index * 11 : 610_000 + index * 371),
      sid_enabled: index % 3 !== 2,
      game_id: world.games.find((game) => game.name === plan.game)?.id ?? null,
      guild_boost_points: Math.floor(plan.boost),
      is_official: plan.official ?? false,
      university_id: plan.university ?? null,
      created_at: Date.now() - (400 - index * 9) * DAY,
    });
    // The first sign-in account belongs to the first four guilds, and to one official guild.
    const belongs = (user: User, place: number) =>
      user.nickname === '夜航船' ? index < 4 || index === 9 : index === 0 || (place + index) % 4 === 0;
    // The window into the crowd starts seven people later for each guild, so neighbouring guilds
    // share many members without being identical.
    const members = [...friends.filter(belongs), ...crowd.slice(index * 7, index * 7 + plan.crowd)];
    for (const [place, user] of members.entries()) {
      if (guild.members.has(user.id)) continue;
      // Members join a day apart. Even the guild at index 9, with places up to 227, is 319 days
      // old, so no date lies in the future.
      join(world, guild, user, { joined_at: guild.created_at + place * DAY, merit_level: (place * 5) % 7 });
    }
    if (plan.university) for (const name of [plan.owner, '橘子汽水']) enrol(world, guild, named(world, name));
    // Bans the last 3 or 5 of the crowd, who are far beyond the window of members of these two
    // guilds.
    if (index < 2) for (const user of crowd.slice(-3 - index * 2)) guild.bans.add(user.id);
    if (index === 1) appointDeputy(world, guild, named(world, '夜航船'));
    if (index === 0) furnishHome(world, guild);
    else furnish(world, guild);
    const voice = guild.channels.find((one) => one.type === 1);
    // Seats index % 4 people from the start of the guild's own window, so they are members; guilds
    // at indexes 4, 8 and 12 stay silent.
    if (voice && index > 0) for (const user of crowd.slice(index * 7, index * 7 + (index % 4))) seat(voice, user, 20);
  });
}

/** Two guilds for measurements: 300 channels each, 500 people in the voice channels of the first. */
export function addVastGuilds(world: World): void {
  const people = [...world.users.values()];
  const owner = named(world, '站长');
  const crowd = people.filter((user) => user.id >= 2001).slice(0, 500);
  for (const [id, name, talking] of [
    ['901', '千人开黑大厅', crowd],
    ['902', '千人开黑分厅', []],
  ] as const) {
    const guild = addGuild(world, owner, { id, name, description: '三百个频道，总有一个在说话。', private: true });
    for (const user of crowd) join(world, guild, user);
    // Twelve groups of 5 text and 20 voice channels make 300, of which 240 are voice.
    for (let group = 1; group <= 12; group++) {
      const category_id = addCategory(world, guild, `第 ${group} 大区`).id;
      for (let place = 1; place <= 5; place++)
        addChannel(world, guild, { name: `${group} 区聊天 ${place}`, category_id });
      for (let place = 1; place <= 20; place++) {
        addChannel(world, guild, { name: `${group} 区 ${place} 号车`, category_id, type: 1 });
      }
    }
    const spoken = guild.channels.filter((channel) => channel.type === 1);
    // Deals people out in turn: 500 over 240 channels puts three in each of the first 20 and two
    // in the rest. Connection times run from 500 minutes down to 1. The second guild has an empty
    // list and stays quiet.
    for (const [place, user] of talking.entries()) seat(spoken[place % spoken.length] as Channel, user, 500 - place);
  }
}
