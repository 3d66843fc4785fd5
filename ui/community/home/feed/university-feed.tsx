/*
 * Shows a university's posts as cards, or a placeholder, a failure message or an empty text in
 * their place. `UniversityFeed` chooses among these by `state` and the number of posts, and hands
 * the feed props on to `PostList`, which renders a `UniversityFeedCard` for each post it shows. A
 * click on a card passes its post to `onOpen`.
 */
import { memo } from 'react';
import { EmptyState } from '../../../kit/display/empty-state.tsx';
import { FailedState } from '../../../kit/display/failed-state.tsx';
import { ChevronRightIcon } from '../../../kit/display/icons.ts';
import { Picture } from '../../../kit/display/picture.tsx';
import { Skeleton } from '../../../kit/display/skeleton.tsx';
import { Tag } from '../../../kit/display/tag.tsx';
import { avatarUrl, DEFAULT_USER_AVATAR } from '../../../service/pictures/cdn-url.ts';
import { communityPostDestinationLabel } from '../post.ts';
import { formatRelativePostTime } from '../post-time.ts';
import { postExcerpt } from './feed.ts';
import { type FeedEntryProps, type FeedProps, PostList } from './post-list.tsx';
import { UnreadDot } from './unread-dot.tsx';

/**
 * Looked up with `feed.tab`, so a new tab needs its own text here.
 */
const EMPTY = {
  latest: '本校暂未发布社区内容',
  activity: '暂无社区活动',
  announcement: '暂无本校公告',
  guide: '暂无游戏攻略',
};

interface UniversityFeedProps extends FeedProps {
  /**
   * Takes precedence over `posts`: posts passed in while this is `loading` or `failed` are not
   * shown.
   */
  state: 'loading' | 'failed' | 'ready';
  onRetry: () => void;
}

/** The card feed of a university's guild. */
export function UniversityFeed({ state, onRetry, ...feed }: UniversityFeedProps) {
  // Built as an element so that it can stand inside the sentence of the failure title.
  const retry = (
    <button type="button" onClick={onRetry} className="text-accent hover:underline">
      点击重试
    </button>
  );
  // The empty text is reached only once the state is `ready`, so a list that has not loaded is not
  // reported as having no posts.
  return (
    <section
      aria-label="高校社区内容流"
      aria-busy={state === 'loading'}
      className="transition-opacity duration-200 starting:opacity-0"
    >
      {state === 'loading' ? (
        <div className="grid gap-3">
          {[1, 2, 3].map((card) => (
            <Skeleton key={card} className="h-32 rounded-m" />
          ))}
        </div>
      ) : state === 'failed' ? (
        <FailedState title={<>内容加载失败，{retry}</>} className="py-20" />
      ) : feed.posts.length === 0 ? (
        <EmptyState title={EMPTY[feed.tab]} className="py-20" />
      ) : (
        <PostList {...feed} entry={UniversityFeedCard} className="grid grid-cols-1 gap-3" />
      )}
    </section>
  );
}

/**
 * `memo` lets a card skip rendering when the list grows by a batch, but only while `item`,
 * `unread` and `onOpen` keep their identity, so a new `onOpen` function renders every card again.
 */
const UniversityFeedCard = memo(({ item, unread, onOpen }: FeedEntryProps) => {
  // The content of a web post is an address, so this is `false` for it and the excerpt line is
  // left out, as it is for an empty excerpt.
  const excerpt = item.type === 'text' && postExcerpt(item.content);
  // The whole card is one button, which in HTML may hold only phrasing content, hence spans for
  // its rows.
  return (
    <button
      type="button"
      onClick={() => onOpen(item)}
      className="group grid w-full grid-cols-1 gap-2 rounded-m bg-raised px-5 py-4 text-left transition-colors hover:bg-hover/80"
    >
      <span className="flex items-center gap-2 text-note text-muted">
        <Picture
          src={avatarUrl(item.authorAvatar)}
          fallback={DEFAULT_USER_AVATAR}
          className="size-7 rounded-full object-cover opacity-0 transition-opacity duration-200 data-[loaded=true]:opacity-100"
        />
        <span className="grow truncate">{item.authorName || '社区成员'}</span>
        <time className="shrink-0 text-hint text-faint">{formatRelativePostTime(item.createdAt)}</time>
      </span>
      <span className="flex items-center gap-2">
        <Tag tone="quiet">{communityPostDestinationLabel(item)}</Tag>
        {item.pinned && <Tag>置顶</Tag>}
        <b className="truncate text-lead font-semibold">{item.title}</b>
        {unread && <UnreadDot />}
      </span>
      {excerpt && <span className="line-clamp-2 wrap-anywhere text-muted">{excerpt}</span>}
      <span className="flex items-center text-note text-faint transition-colors group-hover:text-accent">
        查看详情
        <ChevronRightIcon className="size-3.5" />
      </span>
    </button>
  );
});
