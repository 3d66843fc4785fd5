// The community home of a guild: posts, comments and likes.
import { group, Refusal } from '../../api.ts';
import { text, whole } from '../../fields.ts';
import { guildAt, may, Permission } from '../../rules/guilds.ts';
import { type Comment, OWN_ORIGIN, type Post, PostStatus, seedPosts } from '../../seed/posts.ts';
import type { Guild, User } from '../../world.ts';

/**
 * The places a post can be filed under; given turns any other value into 'guide'.
 */
const DESTINATIONS = ['activity', 'announcement', 'guide'];

export default group((api, world) => {
  // One array holds the posts of all guilds, so each reader must filter by guild. New posts go to
  // the front, and the lists are returned in array order.
  const posts = seedPosts(world);

  // Takes out the guild, the set of likes and the comments, which shouldn't be sent as they are,
  // and adds a like count. Links to OWN_ORIGIN are pointed at the origin of the request in the
  // reply only; the stored content keeps the marker.
  const view = ({ guild, author, likes, comments, ...post }: Post, origin: string) => ({
    ...post,
    content: post.content.replaceAll(OWN_ORIGIN, origin),
    author_id: author.id,
    author_name: author.nickname,
    author_avatar: author.avatar,
    like_count: likes.size,
  });

  // The set of likes becomes a count and a flag for the viewer, so the same comment reads
  // differently for different users.
  const commentView = ({ author, likes, ...comment }: Comment, viewer: User) => ({
    ...comment,
    user_id: author.id,
    nickname: author.nickname,
    avatar: author.avatar,
    liked: likes.has(viewer),
    likes: likes.size,
  });

  // The permission is enough if held either in the guild as a whole (the undefined entry) or in
  // its home channel. A guild with no home channel gets the guild-wide check twice, with the same
  // result.
  const moderated = (id: string, user: User): Guild => {
    const guild = guildAt(world, id);
    const home = guild.channels.find((channel) => channel.is_home);
    const allowed = [undefined, home].some((channel) => may(guild, user, Permission.manageMessages, channel));
    if (!allowed) throw new Refusal('没有权限管理内容', { status: 403 });
    return guild;
  };

  // Both the post id and the guild must match, so a post can't be reached, or changed, through the
  // path of another guild.
  const postAt = (path: { id: string; post_id: string }): Post => {
    const post = posts.find((one) => one.id === path.post_id && one.guild === guildAt(world, path.id));
    if (!post) throw new Refusal('文章不存在', { status: 404 });
    return post;
  };

  // Turns a readable time into UTC, so 08:00+08:00 becomes 00:00Z. An empty or unreadable one
  // becomes an empty string, as toISOString would throw on it.
  const instant = (value: unknown): string => {
    const time = Date.parse(text(value));
    return Number.isNaN(time) ? '' : new Date(time).toISOString();
  };

  const given = (body: Record<string, unknown>, formerStatus = PostStatus.published) => {
    // A missing status, or 0, falls back to the former one: an edited post keeps its status, and a
    // new post is published.
    const status = whole(body.status) || formerStatus;
    const [title, content] = [text(body.title), text(body.content)];
    // Title and content are required only for a published post, so other statuses can be saved
    // half written.
    if (!title && status === PostStatus.published) throw new Refusal('请输入标题');
    if (!content && status === PostStatus.published) throw new Refusal('请输入内容');
    // Every editable field is set, sent or not. An edit that leaves out pinned therefore unpins
    // the post, and one without a type makes it 'text'.
    return {
      status,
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

  // Setting a state instead of toggling it means that a repeated request changes nothing: two
  // likes by one user still count as one.
  const like = (likes: Set<User>, user: User, liked: boolean) => {
    if (liked) likes.add(user);
    else likes.delete(user);
    return { liked, likes: likes.size };
  };

  api.get('/api/guilds/{id}/posts', ({ path, origin }) => {
    const guild = guildAt(world, path.id);
    return posts
      .filter((post) => post.guild === guild && post.status === PostStatus.published)
      .map((post) => view(post, origin));
  });

  api.get('/api/guilds/{id}/posts/manage', ({ user, path, origin }) => {
    const guild = moderated(path.id, user);
    // Unlike the public list, this one includes posts of every status, hence the moderation check
    // first.
    return posts.filter((post) => post.guild === guild).map((post) => view(post, origin));
  });

  api.post('/api/guilds/{id}/posts', ({ user, path, body, origin }) => {
    const guild = moderated(path.id, user);
    const made = {
      id: String(world.nextId()),
      created_at: new Date().toISOString(),
      likes: new Set<User>(),
      comments: [],
    };
    // given throws on an incomplete post before the unshift below, so a refused request adds
    // nothing to the list.
    const post = { guild, author: user, ...made, ...given(body) };
    posts.unshift(post);
    return view(post, origin);
  });

  api.put('/api/guilds/{id}/posts/{post_id}', ({ user, path, body, origin }) => {
    moderated(path.id, user);
    const post = postAt(path);
    // given returns no id, author, creation time, likes or comments, so these survive the edit.
    Object.assign(post, given(body, post.status));
    return view(post, origin);
  });

  api.put('/api/guilds/{id}/posts/{post_id}/status', ({ user, path, body }) => {
    moderated(path.id, user);
    const status = whole(body.status);
    // Comparing with the literals also narrows the number to the type that the status field
    // accepts.
    if (status !== 1 && status !== 2 && status !== 3) throw new Refusal('状态不正确');
    postAt(path).status = status;
  });

  api.delete('/api/guilds/{id}/posts/{post_id}', ({ user, path }) => {
    moderated(path.id, user);
    // postAt throws when the post is missing, which keeps indexOf from giving -1; splice(-1, 1)
    // would remove the last post of the array.
    posts.splice(posts.indexOf(postAt(path)), 1);
  });

  api.get('/api/guilds/{id}/posts/{post_id}/comments', ({ user, path }) => {
    const { comments, likes } = postAt(path);
    return { comments: comments.map((one) => commentView(one, user)), liked: likes.has(user), likes: likes.size };
  });

  api.post('/api/guilds/{id}/posts/{post_id}/comments', ({ user, path, body }) => {
    const post = postAt(path);
    const content = text(body.content);
    // Writing a comment takes membership in the guild, while the comment list above asks for none.
    if (!post.guild.members.has(user.id)) throw new Refusal('加入服务器后才能评论', { status: 403 });
    if (!content) throw new Refusal('请输入评论内容');
    const id = String(world.nextId());
    const comment = { id, author: user, content, created_at: new Date().toISOString(), likes: new Set<User>() };
    // Comments are added at the end, so they read from oldest to newest, the reverse of posts.
    post.comments.push(comment);
    return commentView(comment, user);
  });

  api.put('/api/guilds/{id}/posts/{post_id}/like', ({ user, path, body }) =>
    like(postAt(path).likes, user, body.liked === true),
  );

  api.put('/api/guilds/{id}/posts/{post_id}/comments/{comment_id}/like', ({ user, path, body }) => {
    const comment = postAt(path).comments.find((one) => one.id === path.comment_id);
    if (!comment) throw new Refusal('评论不存在', { status: 404 });
    // Anything other than a literal true in the body withdraws the like.
    return like(comment.likes, user, body.liked === true);
  });
});
