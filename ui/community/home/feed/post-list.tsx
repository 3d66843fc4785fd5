/*
 * Renders posts in growing batches, each through the entry component that the caller supplies. The
 * number shown is local state, and an empty element after the list triggers the next batch as it
 * nears the view.
 */
import { type ComponentType, useState } from 'react';
import { useScrolledIntoView } from '../../../kit/hooks/use-scrolled-into-view.ts';
import type { CommunityPost } from '../post.ts';
import type { HomeTab } from './feed.ts';

export interface FeedProps {
  /**
   * `PostList` does not read this; `UniversityFeed` picks its empty text by it.
   */
  tab: HomeTab;
  posts: readonly CommunityPost[];
  readIds: ReadonlySet<string>;
  onOpen: (post: CommunityPost) => void;
}

export interface FeedEntryProps {
  item: CommunityPost;
  unread: boolean;
  onOpen: (post: CommunityPost) => void;
}

const BATCH = 12;

/** The feed scrolls with the page, and renders more posts as its end comes into view. */
export function PostList({
  posts,
  readIds,
  onOpen,
  entry: Entry,
  className,
}: FeedProps & { entry: ComponentType<FeedEntryProps>; className?: string }) {
  const [count, setCount] = useState(BATCH);
  // With 30 posts the count goes 12, 24, 36, and then `enabled` is false because 36 is not below
  // 30.
  const end = useScrolledIntoView(() => setCount(count + BATCH), {
    margin: 800,
    enabled: count < posts.length,
    renewOn: count,
  });
  return (
    <>
      <ul className={className}>
        {posts.slice(0, count).map((post) => (
          <li key={post.id}>
            <Entry item={post} unread={!readIds.has(post.id)} onOpen={onOpen} />
          </li>
        ))}
      </ul>
      <div ref={end} />
    </>
  );
}
