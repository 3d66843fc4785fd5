/** A guild's posts in the query cache, and the moderators' mutations. The cache changes only after they succeed. */
import { queryOptions } from '@tanstack/react-query';
import { differences } from '../../kit/differences.ts';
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
import { createOnce } from '../../service/send-once.ts';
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

/** Replaces the post in the list, or removes it. */
const putPost = (guildId: string, id: string, post?: CommunityPost) =>
  changePosts(guildId, (posts) => posts.flatMap((one) => (one.id === id ? (post ?? []) : one)));

const readPosts = async (guildId: string): Promise<CommunityPost[]> =>
  (await listManagedGuildPosts(guildId)).map(toCommunityPost);

const isSame = (a: CommunityPost, b: CommunityPost) =>
  JSON.stringify(toGuildPostBody(a)) === JSON.stringify(toGuildPostBody(b));

export class ChangedElsewhere extends Error {}

/**
 * Applies the form's changes to the post as it is now, whose title or settings another moderator may have changed.
 * Returns undefined if they changed the text.
 */
function mergeChanges(post: CommunityPost, current: CommunityPost, known: CommunityPost[]) {
  const before = known.find((one) => isSame(one, current)) ?? known.find(({ content }) => content === current.content);
  return before && { ...current, ...differences(post, before), status: post.status };
}

/**
 * Updates the post if it still exists, else creates it, and returns it as saved. The editor reports failures.
 * `known` are the versions that the editor has read, saved or tried to save. Throws a `ChangedElsewhere` if the service
 * holds another text than these. Without any, the post replaces whatever is there.
 */
export async function savePost(guildId: string, post: CommunityPost, known: CommunityPost[]): Promise<CommunityPost> {
  const listed = queryClient.getQueryData(postsQuery(guildId, true).queryKey) ?? [];
  const isListed = ({ id }: CommunityPost) => listed.some((one) => one.id === id);

  let current: CommunityPost | undefined;
  if (isListed(post)) {
    const posts = await readPosts(guildId).catch(() => listed);
    current = posts.find(({ id }) => id === post.id);
  } else if (known.length > 0) {
    // An earlier attempt may have created the post, and only its answer was lost.
    const posts = await readPosts(guildId);
    current = posts.find((one) => !isListed(one) && known.some((tried) => isSame(one, tried)));
  }

  const next = current && known.length > 0 ? mergeChanges(post, current, known) : post;
  if (!next) {
    putPost(guildId, post.id, current);
    throw new ChangedElsewhere('其他管理员刚刚修改了这篇内容，再次保存将覆盖对方的修改');
  }

  const body = toGuildPostBody(next);
  const send = async () =>
    toCommunityPost(await (current ? updateGuildPost(guildId, current.id, body) : createGuildPost(guildId, body)));
  const isSaved = (one: CommunityPost) => (current ? one.id === current.id : !isListed(one)) && isSame(one, next);
  const answer = await createOnce(send, async () => (await readPosts(guildId)).find(isSaved));
  const { id, status, createdAt, publishAt, endAt } = answer;
  const saved = { ...next, id, content: answer.content || next.content, status, createdAt, publishAt, endAt };
  changePosts(guildId, (posts) => [saved, ...posts.filter((other) => other.id !== id && other.id !== post.id)]);
  return saved;
}

export type PostAction = 'togglePinned' | 'announce' | 'takeOffline' | 'resume' | 'delete';

/** Runs the action and shows a toast with the outcome. */
export function moderatePost(guildId: string, post: CommunityPost, action: PostAction): Promise<void> {
  const { id } = post;
  const read = async () => (await readPosts(guildId)).find((one) => one.id === id);
  /** `next` is what the post becomes, or undefined if it is deleted. */
  const change = async (next: CommunityPost | undefined, send: () => Promise<unknown>) => {
    try {
      await send();
      putPost(guildId, id, next);
    } catch (failure) {
      // The answer may have been lost, or another moderator may have been faster.
      const now = await read().catch(() => Promise.reject(failure));
      putPost(guildId, id, now);
      const isDone = now && next ? isSame(now, next) : now === next;
      if (!isDone) throw failure;
    }
  };
  const update = async (fields: Partial<CommunityPost>) => {
    // The request replaces the whole post, which another moderator may have changed since the list was loaded.
    const next = { ...((await read()) ?? post), ...fields };
    await change(next, () => updateGuildPost(guildId, id, toGuildPostBody(next)));
  };
  const setStatus = (status: number) => change({ ...post, status }, () => setGuildPostStatus(guildId, id, status));
  const remove = () => change(undefined, () => deleteGuildPost(guildId, id));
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
