import { useEffect, useEffectEvent, useState } from 'react';
import { getErrorMessage } from '../../../service/client.ts';
import type { Likes } from '../../../service/guild/guild-posts.ts';
import { toast } from '../../../service/window/toast-store.ts';
import type { CommunityComment, Discussion } from './discussion.ts';

const reportAs = (fallback: string) => (failure: unknown) => void toast('error', getErrorMessage(failure, fallback));

/** Loads once. Key the component by its post, so that a late response can't reach another post. */
export function useDiscussion(discussion: Discussion, likeCount: number) {
  const [loading, setLoading] = useState(true);
  const [comments, setComments] = useState<CommunityComment[]>([]);
  const [answeredLikes, setLikes] = useState<Likes>();
  const [likingId, setLikingId] = useState<string>();
  const likes = answeredLikes ?? { liked: false, likes: likeCount };

  const load = useEffectEvent(() => discussion.load());
  useEffect(() => {
    let shown = true;
    load()
      .then(
        ({ comments: loaded, ...loadedLikes }) => {
          if (!shown) return;
          // Changes that the user made while the request was pending take precedence over the response.
          setComments((own) => [...loaded, ...own.filter(({ id }) => !loaded.some((one) => one.id === id))]);
          setLikes((own) => own ?? loadedLikes);
        },
        (failure) => shown && reportAs('加载评论失败')(failure),
      )
      .finally(() => shown && setLoading(false));
    return () => {
      shown = false;
    };
  }, []);

  return {
    loading,
    comments,
    likes,
    /** The comment whose like is being sent. */
    likingId,
    togglePostLike: () => discussion.togglePostLike(likes).then(setLikes, reportAs('更新点赞失败')),
    /** Returns whether the comment was accepted. */
    async comment(content: string): Promise<boolean> {
      const added = await discussion.comment(content, comments).catch(reportAs('发布评论失败'));
      if (added) setComments((all) => [...all.filter(({ id }) => id !== added.id), added]);
      return added !== undefined;
    },
    async toggleCommentLike(comment: CommunityComment) {
      if (likingId !== undefined) return;
      setLikingId(comment.id);
      const answer = await discussion.toggleCommentLike(comment).catch(reportAs('更新评论点赞失败'));
      setComments((all) => all.map((one) => (one.id === comment.id ? { ...one, ...answer } : one)));
      setLikingId(undefined);
    },
  };
}
