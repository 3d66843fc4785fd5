// The community home of a guild: posts, comments and likes.
import { group, Refusal } from '../api.ts';
import { text, whole } from '../fields.ts';
import { guildAt, may, Permission } from '../guilds.ts';
import type { Guild, User } from '../world.ts';

const PUBLISHED = 1;
const DESTINATIONS = ['activity', 'announcement', 'guide'];

interface Comment {
  id: string;
  author: User;
  content: string;
  created_at: string;
  likes: Set<User>;
}

/**
 * The stored form. It refers to the guild and users as objects and compares them by identity, so
 * `view` has to turn it into plain fields before it is sent.
 */
interface Post {
  id: string;
  guild: Guild;
  author: User;
  type: 'text' | 'web';
  destination: string;
  title: string;
  content: string;
  link_open_mode: 'client' | 'browser';
  pinned: boolean;
  /** 1 published, 2 taken down, 3 draft. */
  status: number;
  publish_at: string;
  end_at: string;
  created_at: string;
  likes: Set<User>;
  comments: Comment[];
}

const FIRST_POSTS: [destination: string, title: string, content: string, comments: string[]][] = [
  [
    'announcement',
    '新人看这里：服务器公约',
    '<p>欢迎来玩。只有三条规矩：</p><ol><li>不骂队友</li><li>招募写清楚段位和时间</li><li>语音里别放外放</li></ol>',
    ['看完了，报到！', '第三条救命'],
  ],
  [
    'activity',
    '周六晚八点，夜猫子五排赛',
    '<p>现场分组，十支队伍，赢的队伍拿走本周置顶。</p><p><strong>报名方式</strong>：在「开黑招募」里留下游戏 ID。</p>',
    ['我来打野', '差一个辅助的队伍看看我'],
  ],
  [
    'guide',
    '辅助也能带节奏：游走时间表',
    '<h3>前十分钟</h3><p>三级后可以配合打野看一次中路，回线时记得补视野。</p><h3>团战</h3><p>先保护自己，再保护输出。</p>',
    ['学到了，谢谢'],
  ],
];

export default group((api, world) => {
  // Shared by all guilds and kept newest first. The listings return it in this order without
  // sorting.
  const posts: Post[] = [];

  for (const guild of world.guilds.values()) {
    // Member ids without a user are dropped, because `flatMap` flattens the empty array to
    // nothing.
    const people = [...guild.members.keys()].flatMap((id) => world.users.get(id) ?? []);
    const author = world.users.get(guild.owner_id);
    // Private guilds, and those whose owner can't be found, start without posts.
    if (!author || guild.private) continue;
    for (const [index, [destination, title, content, comments]] of FIRST_POSTS.entries()) {
      // Spaces the posts two days apart: the first is one day old, the second three and the third
      // five. They therefore come out newest first, like posts added later.
      const created_at = new Date(Date.now() - (index * 2 + 1) * 86_400_000).toISOString();
      // Spreads the comments over different members. For the first post, the two come from
      // positions 2 and 5, wrapping round in a small guild, and they get one and two likes. With
      // no members the index is NaN, so the author steps in.
      const said = comments.map((comment, place) => ({
        id: String(world.nextId()),
        author: people[(place * 3 + index + 2) % people.length] ?? author,
        content: comment,
        created_at,
        likes: new Set(people.slice(0, place + 1)),
      }));
      const rest = { type: 'text', link_open_mode: 'client', status: PUBLISHED, publish_at: '', end_at: '' } as const;
      // Gives 12, 9 and 6 likes for the three posts, or fewer if the guild has fewer members.
      const likes = new Set(people.slice(0, 12 - index * 3));
      const pinned = index === 0;
      const id = String(world.nextId());
      posts.push({
        id,
        guild,
        author,
        destination,
        title,
        content,
        pinned,
        created_at,
        likes,
        comments: said,
        ...rest,
      });
    }
  }

  // Leaves out the object references and the `likes` set, which wouldn't survive as JSON, and
  // sends the author's details and a count instead.
  const view = ({ guild, author, likes, comments, ...post }: Post) => ({
    ...post,
    author_id: author.id,
    author_name: author.nickname,
    author_avatar: author.avatar,
    like_count: likes.size,
  });

  // `likes` changes from a set of users to its size, and `liked` depends on who is asking.
  const commentView = ({ author, likes, ...comment }: Comment, viewer: User) => ({
    ...comment,
    user_id: author.id,
    nickname: author.nickname,
    avatar: author.avatar,
    liked: likes.has(viewer),
    likes: likes.size,
  });

  // Returns the guild only to those who may manage messages in it. The management operations call
  // it before they touch a post.
  const moderated = (id: string, user: User): Guild => {
    const guild = guildAt(world, id);
    if (!may(guild, user, Permission.manageMessages)) throw new Refusal('没有权限管理内容', { status: 403 });
    return guild;
  };

  // The post must belong to the guild in the path. Otherwise a moderator of one guild could change
  // another guild's posts by their id.
  const postAt = (path: { id: string; post_id: string }): Post => {
    const post = posts.find((one) => one.id === path.post_id && one.guild === guildAt(world, path.id));
    if (!post) throw new Refusal('文章不存在', { status: 404 });
    return post;
  };

  // Normalises a time to UTC: 20:00 at +08:00 becomes 12:00Z. Missing or unreadable input becomes
  // an empty string and isn't refused.
  const instant = (value: unknown): string => {
    const time = Date.parse(text(value));
    return Number.isNaN(time) ? '' : new Date(time).toISOString();
  };

  // Reads the editable fields for both creating and editing. Only the title and content are
  // required. Any other field that is missing or unknown gets its default, so an edit that omits
  // `pinned` unpins the post.
  const given = (body: Record<string, unknown>) => {
    const [title, content] = [text(body.title), text(body.content)];
    if (!title) throw new Refusal('请输入标题');
    if (!content) throw new Refusal('请输入内容');
    return {
      type: body.type === 'web' ? ('web' as const) : ('text' as const),
      destination: DESTINATIONS.find((one) => one === body.destination) ?? 'guide',
      title,
      content,
      link_open_mode: body.link_open_mode === 'browser' ? ('browser' as const) : ('client' as const),
      pinned: body.pinned === true,
      publish_at: instant(body.publish_at),
      end_at: instant(body.end_at),
    };
  };

  // The caller states the wanted result, so this is no toggle: repeating a request changes
  // nothing, as a set holds each user once.
  const like = (likes: Set<User>, user: User, liked: boolean) => {
    if (liked) likes.add(user);
    else likes.delete(user);
    return { liked, likes: likes.size };
  };

  api.get('/api/guilds/{id}/posts', ({ path }) => {
    const guild = guildAt(world, path.id);
    return posts.filter((post) => post.guild === guild && post.status === PUBLISHED).map(view);
  });

  // Unlike the public listing, this one includes drafts and posts that were taken down.
  api.get('/api/guilds/{id}/posts/manage', ({ user, path }) => {
    const guild = moderated(path.id, user);
    return posts.filter((post) => post.guild === guild).map(view);
  });

  api.post('/api/guilds/{id}/posts', ({ user, path, body }) => {
    const guild = moderated(path.id, user);
    const made = {
      id: String(world.nextId()),
      created_at: new Date().toISOString(),
      likes: new Set<User>(),
      comments: [],
    };
    // `||` also turns a status of 0 into published. `given` may throw here, before the post is
    // added, so a refused body stores nothing.
    const post = { guild, author: user, status: whole(body.status) || PUBLISHED, ...made, ...given(body) };
    posts.unshift(post);
    return view(post);
  });

  api.put('/api/guilds/{id}/posts/{post_id}', ({ user, path, body }) => {
    moderated(path.id, user);
    const post = postAt(path);
    // `given` runs before the assignment, so a refused body leaves the post as it was. The id,
    // author, creation time, likes and comments are kept, and so is the status if none is sent.
    Object.assign(post, given(body), { status: whole(body.status) || post.status });
    return view(post);
  });

  api.put('/api/guilds/{id}/posts/{post_id}/status', ({ user, path, body }) => {
    moderated(path.id, user);
    const status = whole(body.status);
    if (status !== 1 && status !== 2 && status !== 3) throw new Refusal('状态不正确');
    postAt(path).status = status;
  });

  api.delete('/api/guilds/{id}/posts/{post_id}', ({ user, path }) => {
    moderated(path.id, user);
    // `postAt` throws for an unknown post, so `indexOf` can't return -1 here, which would make
    // `splice` remove the last post.
    posts.splice(posts.indexOf(postAt(path)), 1);
  });

  api.get('/api/guilds/{id}/posts/{post_id}/comments', ({ user, path }) => {
    const { comments, likes } = postAt(path);
    return { comments: comments.map((one) => commentView(one, user)), liked: likes.has(user), likes: likes.size };
  });

  api.post('/api/guilds/{id}/posts/{post_id}/comments', ({ user, path, body }) => {
    const post = postAt(path);
    const content = text(body.content);
    // Commenting requires membership of the post's guild. Comments are appended, so they read
    // oldest first.
    if (!post.guild.members.has(user.id)) throw new Refusal('加入服务器后才能评论', { status: 403 });
    if (!content) throw new Refusal('请输入评论内容');
    const id = String(world.nextId());
    const comment = { id, author: user, content, created_at: new Date().toISOString(), likes: new Set<User>() };
    post.comments.push(comment);
    return commentView(comment, user);
  });

  api.put('/api/guilds/{id}/posts/{post_id}/like', ({ user, path, body }) =>
    like(postAt(path).likes, user, body.liked === true),
  );

  api.put('/api/guilds/{id}/posts/{post_id}/comments/{comment_id}/like', ({ user, path, body }) => {
    const comment = postAt(path).comments.find((one) => one.id === path.comment_id);
    if (!comment) throw new Refusal('评论不存在', { status: 404 });
    return like(comment.likes, user, body.liked === true);
  });
});
