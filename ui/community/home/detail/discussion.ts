/** The comments and likes of a post: stored by the service, or locally for the editor's preview. */
import { asNumber, recordsOf, textOf } from '../../../kit/record.ts';
import {
  createGuildPostComment,
  type GuildPostComment,
  getGuildPostComments,
  type Likes,
  setGuildPostCommentLiked,
  setGuildPostLiked,
} from '../../../service/guild/guild-posts.ts';
import { createOnce } from '../../../service/send-once.ts';
import type { CurrentUser } from '../../../service/session/current-user.ts';
import { readStored, writeStored } from '../../../service/storage.ts';
import type { CommunityPost } from '../post.ts';

/**
 * The one shape that the comment list works with, whichever source a comment comes from. The like
 * state is part of the comment itself.
 */
export interface CommunityComment extends Likes {
  id: string;
  userId: string;
  nickname: string;
  avatar: string;
  content: string;
  createdAt: string;
}

/**
 * Hides from the interface whether a post is real or a preview. Both toggles take the state
 * currently shown and resolve to the one that should replace it.
 */
export interface Discussion {
  load(): Promise<Likes & { comments: CommunityComment[] }>;
  /** `known` are the comments that exist already. */
  comment(content: string, known: readonly CommunityComment[]): Promise<CommunityComment>;
  togglePostLike(now: Likes): Promise<Likes>;
  toggleCommentLike(comment: CommunityComment): Promise<Likes>;
}

/**
 * Contains both ids, so each previewed post has its own list of comments.
 */
export const communityCommentsKey = (guildId: string, postId: string) =>
  `zovo:community-content-comments:${guildId}:${postId}`;

/**
 * Either prefix is enough: a preview post inside a real guild is kept local as well.
 */
const isPreviewCommunityPost = (guildId: string, post: CommunityPost) =>
  guildId.startsWith('preview:') || post.id.startsWith('preview-');

export const discussionOf = (guildId: string, post: CommunityPost, user?: CurrentUser): Discussion =>
  isPreviewCommunityPost(guildId, post)
    ? previewDiscussion(communityCommentsKey(guildId, post.id), user)
    : serviceDiscussion(guildId, post.id, user);

/**
 * Picks just the two like fields, so an answer with more in it can be passed whole. A count that
 * isn't a number becomes 0.
 */
const likesOf = ({ liked, likes }: Likes): Likes => ({ liked: Boolean(liked), likes: asNumber(likes) ?? 0 });

const toCommunityComment = (comment: GuildPostComment): CommunityComment => ({
  id: textOf(comment.id),
  userId: textOf(comment.user_id),
  nickname: textOf(comment.nickname),
  avatar: textOf(comment.avatar),
  content: textOf(comment.content),
  createdAt: textOf(comment.created_at),
  ...likesOf(comment),
});

/**
 * Reduces each answer to the shapes above, so the service's field names don't leave this file.
 */
const serviceDiscussion = (guildId: string, postId: string, user?: CurrentUser): Discussion => {
  const load = async () => {
    const answer = await getGuildPostComments(guildId, postId);
    return { ...likesOf(answer), comments: recordsOf(answer.comments).map(toCommunityComment) };
  };
  return {
    load,
    comment(content, known) {
      // Recognises a comment that was created although its answer didn't arrive: by this user,
      // with the same text, and not among the known ones. If the user wrote "hi" before as comment
      // 4 and the list now holds 4 and 9 with that text, only 9 counts.
      const isAdded = ({ id, userId, content: text }: CommunityComment) =>
        userId === String(user?.id) && text === content && known.every((one) => one.id !== id);
      return createOnce(
        async () => toCommunityComment(await createGuildPostComment(guildId, postId, content)),
        async () => (await load()).comments.findLast(isAdded),
      );
    },
    // Sends the wanted state, the opposite of the current one, and not a bare "toggle". The count
    // comes from the answer and isn't worked out here.
    togglePostLike: async ({ liked }) => likesOf(await setGuildPostLiked(guildId, postId, !liked)),
    toggleCommentLike: async ({ id, liked }) => likesOf(await setGuildPostCommentLiked(guildId, postId, id, !liked)),
  };
};

/**
 * Turns 7 unliked into 8 liked and back. The lower limit keeps a liked entry with a count of 0
 * from going to -1.
 */
const toggled = ({ liked, likes }: Likes): Likes => ({ liked: !liked, likes: Math.max(0, likes + (liked ? -1 : 1)) });

/**
 * Comments and their likes are kept in local storage under the key. The like of the post itself
 * isn't stored, so each load starts again at no likes.
 */
function previewDiscussion(key: string, user?: CurrentUser): Discussion {
  const stored = () => recordsOf(readStored(key) as CommunityComment[]);
  return {
    load: async () => ({ liked: false, likes: 0, comments: stored() }),
    // Needs no list of known comments, because a local write has no answer that could get lost.
    async comment(content) {
      // The time alone could repeat for two comments within one millisecond, so a random part is
      // added to the id.
      const comment = {
        id: `${Date.now()}-${Math.random().toString(36).slice(2, 8)}`,
        userId: String(user?.id ?? user?.uid ?? 'local-user'),
        nickname: user?.nickname || 'Zovo 用户',
        avatar: user?.avatar ?? '',
        content,
        createdAt: new Date().toISOString(),
        liked: false,
        likes: 0,
      };
      // Reads the list again right before writing, so comments stored since the last load are
      // kept.
      writeStored(key, [...stored(), comment]);
      return comment;
    },
    togglePostLike: async (now) => toggled(now),
    async toggleCommentLike(comment) {
      const likes = toggled(comment);
      // Replaces only the like fields of the entry with this id. If it is no longer stored, the
      // list is written back unchanged.
      writeStored(
        key,
        stored().map((one) => (one.id === comment.id ? { ...one, ...likes } : one)),
      );
      return likes;
    },
  };
}
