/** A guild's posts in the query cache, and the moderators' mutations. The cache changes only after they succeed. */
import { queryOptions } from '@tanstack/react-query';
import { getErrorMessage } from '../../service/client.ts';
import {
  createGuildPost,
  deleteGuildPost,
  listGuildPosts,
  listManagedGuildPosts,
  setGuildPostStatus,
  updateGuildPost,
} from '../../service/guild/guild-posts.ts';
import { queryClient } from '../../service/query-client.ts';
import { toast } from '../../service/window/toast-store.ts';
import { COMMUNITY_POST_STATUS, type CommunityPost, toCommunityPost, toGuildPostBody } from './post.ts';

/** An error response from the service is a plain object, not an `Error`, and shows the fallback. */
const reportFailure = (failure: unknown, fallback: string) =>
  toast('error', failure instanceof Error ? getErrorMessage(failure, fallback) : fallback);

/** The managed list also holds drafts and offline posts. */
export const postsQuery = (guildId: string, managed: boolean) =>
  queryOptions({
    queryKey: ['community-posts', guildId, managed],
    async queryFn({ signal }) {
      try {
        return (await (managed ? listManagedGuildPosts : listGuildPosts)(guildId)).map(toCommunityPost);
      } catch (failure) {
        if (!signal.aborted) reportFailure(failure, '加载社区文章失败');
        throw failure;
      }
    },
    refetchOnMount: 'always',
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
    retry: false,
    meta: { silent: true },
  });

function changePosts(guildId: string, change: (posts: CommunityPost[]) => CommunityPost[]): void {
  const { queryKey } = postsQuery(guildId, true);
  const before = queryClient.getQueryState(queryKey);
  const posts = before?.status === 'success' ? before.data : undefined;
  queryClient.setQueryData(queryKey, change(posts ?? []));
  // Refetch if a fetch in flight may predate this change, or a failed one left the other posts missing or outdated.
  if (!posts || before?.fetchStatus !== 'idle') void queryClient.invalidateQueries({ queryKey });
}

/** Updates the post if it is in the list, else creates it. The editor reports failures. */
export async function savePost(guildId: string, post: CommunityPost): Promise<void> {
  const body = toGuildPostBody(post);
  const exists = queryClient.getQueryData(postsQuery(guildId, true).queryKey)?.some(({ id }) => id === post.id);
  const answer = await (exists ? updateGuildPost(guildId, post.id, body) : createGuildPost(guildId, body));
  const { id, status, createdAt, publishAt, endAt } = toCommunityPost(answer);
  const saved = { ...post, id, status, createdAt, publishAt, endAt };
  changePosts(guildId, (posts) => [saved, ...posts.filter((other) => other.id !== id)]);
}

export type PostAction = 'togglePinned' | 'announce' | 'takeOffline' | 'resume' | 'delete';

/** Runs the action and shows a toast with the outcome. */
export function moderatePost(guildId: string, post: CommunityPost, action: PostAction): Promise<void> {
  const patch = (fields: Partial<CommunityPost>) =>
    changePosts(guildId, (posts) => posts.map((one) => (one.id === post.id ? { ...one, ...fields } : one)));
  const update = async (fields: Partial<CommunityPost>) => {
    await updateGuildPost(guildId, post.id, toGuildPostBody({ ...post, ...fields }));
    patch(fields);
  };
  const setStatus = async (status: number) => {
    await setGuildPostStatus(guildId, post.id, status);
    patch({ status });
  };
  const remove = async () => {
    await deleteGuildPost(guildId, post.id);
    changePosts(guildId, (posts) => posts.filter((one) => one.id !== post.id));
  };
  const report = (work: Promise<void>, done: string, failed: string) =>
    work.then(
      () => void toast('success', done),
      (failure) => void reportFailure(failure, failed),
    );

  switch (action) {
    case 'togglePinned':
      return report(
        update({ pinned: !post.pinned }),
        post.pinned ? '已取消列表置顶' : '已置顶到内容列表',
        '更新置顶状态失败',
      );
    case 'announce':
      return report(update({ destination: 'announcement' }), '已推送为公告', '推送公告失败');
    case 'takeOffline':
      return report(setStatus(COMMUNITY_POST_STATUS.offline), '内容已下架', '内容下架失败');
    case 'resume':
      return report(setStatus(COMMUNITY_POST_STATUS.published), '内容已恢复上架', '内容恢复失败');
    case 'delete':
      return report(remove(), '内容已删除', '内容删除失败');
  }
}
