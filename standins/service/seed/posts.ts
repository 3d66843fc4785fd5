/*
 * Builds the posts that a fresh world starts with. A fixed list of plans is written out anew for
 * each guild that is not private and whose owner exists, and each plan is merged over a set of
 * defaults. Ages are in hours relative to the moment of seeding, so the posts look equally recent
 * whenever the process starts. The result is returned rather than stored in the world, from which
 * it takes people, game names and fresh ids.
 */
import { picture } from '../art/picture.ts';
import type { Guild, User, World } from '../world.ts';

export const PostStatus = { published: 1, offline: 2, draft: 3 };

/** A placeholder in seeded posts for the service's origin, which is known only from a request. */
export const OWN_ORIGIN = '{origin}';

export interface Comment {
  id: string;
  author: User;
  content: string;
  created_at: string;
  likes: Set<User>;
}

export interface Post {
  id: string;
  guild: Guild;
  author: User;
  type: 'text' | 'web';
  destination: string;
  title: string;
  /**
   * HTML for a `text` post; the seeded `web` posts hold a bare address here instead.
   */
  content: string;
  link_open_mode: 'client' | 'browser';
  pinned: boolean;
  status: number;
  /**
   * Empty without a schedule. A post can have the published status and still carry a date ahead,
   * as the seeded preview 48 hours from now does.
   */
  publish_at: string;
  end_at: string;
  created_at: string;
  likes: Set<User>;
  comments: Comment[];
}

/**
 * The three picked fields have no default, so a plan must give them. `hoursAgo` and `said` are
 * split off before the rest is spread into the post.
 */
type Plan = Pick<Post, 'destination' | 'title' | 'content'> & Partial<Post> & { hoursAgo: number; said?: string[] };

/**
 * Negative hours lie in the past: -240 is ten days ago.
 */
const inHours = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString();

const illustration = (title: string, game: string) =>
  `<img src="${OWN_ORIGIN}/storage/${picture.post(title, game)}" alt="${title}" width="960" height="540">`;

const plansFor = (game: string): Plan[] => [
  {
    destination: 'guide',
    title: '新赛季上分手册：从选人到复盘',
    content: `<p>这篇写给每晚只有两三个小时的人。不讲极限操作，只讲<strong>每一局都用得上</strong>的东西。</p>
${illustration('地图攻略', game)}
<h2>开局之前</h2>
<ul><li>只练两个位置，每个位置三个角色</li><li>先说好谁指挥，意见不同时听指挥的</li><li>连输两局就休息十分钟</li></ul>
<blockquote>赢下来的局靠的是少犯错，不是多秀一次。</blockquote>
<h2>语音里说什么</h2>
<p>报点只说三样：<u>位置、人数、状态</u>。比如 <code>中路 两个 残血</code>。<s>我早就说了</s>这句话留到复盘。</p>
${illustration('周末比赛', game)}
<h2>复盘 Q&amp;A</h2>
<ol><li>第一次失误发生在什么时候？</li><li>当时有什么信息没看到？</li><li>下一局只改哪一件事？</li></ol>
<p>想找人一起练，可以报名<a href="${OWN_ORIGIN}/activities/league">周末联赛</a>。</p>`,
    hoursAgo: 3,
    said: ['收藏了，今晚就试', '连输两局就休息这条太真实了\n上周连跪七把才想起来', '求一篇讲视野的'],
  },
  {
    type: 'web',
    destination: 'activity',
    title: '周末联赛报名开启',
    content: `${OWN_ORIGIN}/activities/league`,
    hoursAgo: 9,
  },
  {
    destination: 'announcement',
    title: '新人看这里：服务器公约',
    content:
      '<p>欢迎来玩。只有三条规矩：</p><ol><li>不骂队友</li><li>招募写清楚段位和时间</li><li>语音里别放外放</li></ol>',
    pinned: true,
    hoursAgo: 24,
    said: ['看完了，报到！', '第三条救命'],
  },
  {
    destination: 'activity',
    title: '周六晚八点，夜猫子五排赛',
    content:
      '<p>现场分组，十支队伍，赢的队伍拿走本周置顶。</p><p><strong>报名方式</strong>：在「开黑招募」里留下游戏 ID。</p>',
    hoursAgo: 72,
    said: ['我来打野', '差一个辅助的队伍看看我'],
  },
  {
    destination: 'guide',
    title: '辅助也能带节奏：游走时间表',
    content:
      '<h3>前十分钟</h3><p>三级后可以配合打野看一次中路，回线时记得补视野。</p><h3>团战</h3><p>先保护自己，再保护输出。</p>',
    hoursAgo: 120,
    said: ['学到了，谢谢'],
  },
  {
    type: 'web',
    link_open_mode: 'browser',
    destination: 'activity',
    title: '社区问卷：你想要什么样的活动',
    content: `${OWN_ORIGIN}/activities/survey`,
    hoursAgo: 200,
  },
  {
    destination: 'activity',
    title: '深夜歌会预告',
    content: '<p>点歌单已经开放，带上你的麦。</p>',
    publish_at: inHours(48),
    hoursAgo: 5,
  },
  {
    destination: 'activity',
    title: '上月福利抽奖',
    content: '<p>评论区抽三位，送头像框。</p>',
    end_at: inHours(-240),
    hoursAgo: 700,
  },
  {
    destination: 'announcement',
    title: '语音频道临时调整',
    content: '<p>调整已经结束，一切照旧。</p>',
    status: PostStatus.offline,
    hoursAgo: 400,
  },
  {
    destination: 'guide',
    title: '版本更新速览（还没写完）',
    content: '<p>先记下三个改动：</p>',
    status: PostStatus.draft,
    hoursAgo: 1,
  },
];

/** Posts of every kind and state for each public guild. */
export function seedPosts(world: World): Post[] {
  return [...world.guilds.values()].flatMap((guild) => {
    const author = world.users.get(guild.owner_id);
    if (!author || guild.private) return [];
    // An id without a user yields an empty array, which `flatMap` drops, so the list holds
    // existing users in the order of the member map.
    const people = [...guild.members.keys()].flatMap((id) => world.users.get(id) ?? []);
    const game = world.games.find(({ id }) => id === guild.game_id)?.name ?? '';
    // The plan is spread last, so its fields beat the defaults. Three comments give `slice(2,
    // 14)`, up to 12 likes; no comments give none. Comment authors step by three: the first plan
    // picks people 2, 5 and 8, wrapping round in a small guild. Comments follow the post at
    // 24-minute intervals (0.4 hours), and their own likes fall with position: 2, 1, 0 out of
    // three.
    return plansFor(game).map(
      ({ hoursAgo, said = [], ...plan }, index): Post => ({
        id: String(world.nextId()),
        guild,
        author,
        type: 'text',
        link_open_mode: 'client',
        pinned: false,
        status: PostStatus.published,
        publish_at: '',
        end_at: '',
        created_at: inHours(-hoursAgo),
        likes: new Set(people.slice(2, 2 + said.length * 4)),
        comments: said.map((content, place) => ({
          id: String(world.nextId()),
          author: people[(place * 3 + index + 2) % people.length] ?? author,
          content,
          created_at: inHours((place + 1) * 0.4 - hoursAgo),
          likes: new Set(people.slice(2, 2 + said.length - place - 1)),
        })),
        ...plan,
      }),
    );
  });
}
