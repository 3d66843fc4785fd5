/** The posts of a guild's community home: articles and activity pages, with their comments and likes. */

import { recordsOf } from '../../kit/record.ts';
import { answerOf } from '../client.ts';
import {
  deleteApiGuildsByIdPostsByPostId,
  getApiGuildsByIdPosts,
  getApiGuildsByIdPostsByPostIdComments,
  getApiGuildsByIdPostsManage,
  postApiGuildsByIdPosts,
  postApiGuildsByIdPostsByPostIdComments,
  putApiGuildsByIdPostsByPostId,
  putApiGuildsByIdPostsByPostIdCommentsByCommentIdLike,
  putApiGuildsByIdPostsByPostIdLike,
  putApiGuildsByIdPostsByPostIdStatus,
} from '../operations/guilds.ts';

/**
 * What creating and updating a post send; `GuildPost` adds the fields that come back.
 */
export interface GuildPostBody {
  /** The content of a "text" post is HTML, that of a "web" post the address of a page. */
  type: 'text' | 'web';
  destination?: string;
  title: string;
  content: string;
  link_open_mode: 'client' | 'browser';
  pinned: boolean;
  /** 1 published, 2 taken down, 3 draft. */
  status?: number;
  publish_at?: string;
  end_at?: string;
}

/** As the service sends it. */
export interface GuildPost extends GuildPostBody {
  id: string;
  author_id: number;
  author_name: string;
  author_avatar: string;
  created_at: string;
  /**
   * Optional in the body, but required here, so code that reads a post needs no default.
   */
  status: number;
  /**
   * May be absent, unlike `likes` in a comment, so readers must handle undefined.
   */
  like_count?: number;
}

export interface GuildPostComment {
  id: string;
  user_id: number;
  nickname: string;
  avatar: string;
  content: string;
  created_at: string;
  /** Whether the signed-in user liked the post. */
  liked: boolean;
  likes: number;
}

/**
 * A comment has the same two fields, so the answer to liking it can be spread over the cached
 * comment.
 */
export interface Likes {
  liked: boolean;
  likes: number;
}

/**
 * The path of requests about one post. It is spread where a body is added and passed alone where
 * there is none.
 */
const at = (id: string, post_id: string) => ({ path: { id, post_id } });

export const listGuildPosts = async (guildId: string): Promise<GuildPost[]> =>
  recordsOf(await answerOf(getApiGuildsByIdPosts({ path: { id: guildId } })));

/** Includes the posts that only moderators see. */
export const listManagedGuildPosts = async (guildId: string): Promise<GuildPost[]> =>
  recordsOf(await answerOf(getApiGuildsByIdPostsManage({ path: { id: guildId } })));

/**
 * The body's `status` decides whether the post is published (1) or kept as a draft (3).
 */
export const createGuildPost = (guildId: string, body: GuildPostBody): Promise<GuildPost> =>
  answerOf(postApiGuildsByIdPosts({ path: { id: guildId }, body }), '发布文章失败');

/**
 * Takes a whole body, not a partial one: to change just the title, pass the other fields along.
 * The compiler doesn't notice when an optional one such as `end_at` is left out.
 */
export const updateGuildPost = (guildId: string, postId: string, body: GuildPostBody): Promise<GuildPost> =>
  answerOf(putApiGuildsByIdPostsByPostId({ ...at(guildId, postId), body }), '更新文章失败');

/**
 * Sends the status alone, so a post can be taken down (2) without its content at hand. It resolves
 * to nothing; the caller has to update or refetch its lists.
 */
export async function setGuildPostStatus(guildId: string, postId: string, status: number): Promise<void> {
  await answerOf(putApiGuildsByIdPostsByPostIdStatus({ ...at(guildId, postId), body: { status } }));
}

export async function deleteGuildPost(guildId: string, postId: string): Promise<void> {
  await answerOf(deleteApiGuildsByIdPostsByPostId(at(guildId, postId)));
}

/**
 * An empty answer becomes zero comments and likes, so callers can read the fields directly. A
 * rejected request still rejects. The outer `liked` and `likes` are separate from those of each
 * comment.
 */
export const getGuildPostComments = async (
  guildId: string,
  postId: string,
): Promise<Likes & { comments: GuildPostComment[] }> =>
  (await answerOf(getApiGuildsByIdPostsByPostIdComments(at(guildId, postId)))) ?? {
    comments: [],
    liked: false,
    likes: 0,
  };

export const createGuildPostComment = (guildId: string, postId: string, content: string): Promise<GuildPostComment> =>
  answerOf(postApiGuildsByIdPostsByPostIdComments({ ...at(guildId, postId), body: { content } }), '发布评论失败');

/**
 * Sends the wanted state instead of a toggle, so repeating the call with true asks for the same
 * result again.
 */
export const setGuildPostLiked = (guildId: string, postId: string, liked: boolean): Promise<Likes> =>
  answerOf(putApiGuildsByIdPostsByPostIdLike({ ...at(guildId, postId), body: { liked } }), '更新文章点赞失败');

/**
 * Writes out its path because `at` covers just two of the three ids.
 */
export const setGuildPostCommentLiked = (
  guildId: string,
  postId: string,
  commentId: string,
  liked: boolean,
): Promise<Likes> =>
  answerOf(
    putApiGuildsByIdPostsByPostIdCommentsByCommentIdLike({
      path: { id: guildId, post_id: postId, comment_id: commentId },
      body: { liked },
    }),
    '更新评论点赞失败',
  );
