/*
 * Lists the given posts in a dialog, under tabs by status, and passes the user's choices back
 * through callbacks. The posts belong to the parent; local state holds the tab, the post awaiting
 * confirmation and the ids of posts with an action running. Row actions go straight to `act`,
 * except deletion, which opens a second dialog first and reaches `act` from its confirm button.
 */
import { useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { Tabs } from '../../../kit/controls/tabs.tsx';
import { EmptyState } from '../../../kit/display/empty-state.tsx';
import { VirtualList } from '../../../kit/display/virtual-list.tsx';
import { Dialog } from '../../../kit/layers/dialog.tsx';
import { COMMUNITY_POST_STATUS, type CommunityPost } from '../post.ts';
import type { PostAction } from '../post-queries.ts';
import { ManagedPostRow } from './managed-post-row.tsx';

const TABS = [
  { value: 'published', label: '发布中' },
  { value: 'offline', label: '已下架' },
  { value: 'drafts', label: '草稿箱' },
] as const;

type Tab = (typeof TABS)[number]['value'];

/**
 * Any status other than draft or offline counts as published. A post with status 1 and a future
 * publish time is therefore listed under 发布中, while its row is tagged 待发布.
 */
const tabOf = ({ status }: CommunityPost): Tab =>
  status === COMMUNITY_POST_STATUS.draft
    ? 'drafts'
    : status === COMMUNITY_POST_STATUS.offline
      ? 'offline'
      : 'published';

interface CommunityContentManagerProps {
  open: boolean;
  items: readonly CommunityPost[];
  onOpen: (post: CommunityPost) => void;
  onEdit: (post: CommunityPost) => void;
  onAction: (post: CommunityPost, action: PostAction) => Promise<void>;
  onClose: () => void;
}

export function CommunityContentManager({
  open,
  items,
  onOpen,
  onEdit,
  onAction,
  onClose,
}: CommunityContentManagerProps) {
  const [tab, setTab] = useState<Tab>('published');
  // The post that the confirmation dialog asks about; undefined keeps that dialog closed.
  const [deleting, setDeleting] = useState<CommunityPost>();
  // An update sends the whole post, so a second action at the same time would undo the first.
  const [busyIds, setBusyIds] = useState<string[]>([]);
  // The question is a dialog of its own, so it would stay open after the manager closes. Setting
  // state during rendering does not loop here, because `deleting` is undefined on the next pass.
  if (!open && deleting) setDeleting(undefined);

  const act = async (post: CommunityPost, action: PostAction) => {
    // Functional updates are needed because actions on different posts can overlap: if A and B are
    // running and A ends, only A's id may go, and the `busyIds` of this render may be outdated by
    // then.
    setBusyIds((ids) => [...ids, post.id]);
    await onAction(post, action);
    // Reached only if `onAction` resolves, so it must report failures itself, as `moderatePost`
    // does with a toast.
    setBusyIds((ids) => ids.filter((id) => id !== post.id));
  };
  const postsOf = (wanted: Tab) => items.filter((post) => tabOf(post) === wanted);
  const posts = postsOf(tab);
  const closeQuestion = () => setDeleting(undefined);

  // `rowHeight` has to agree with the `h-18` of `ManagedPostRow`, which is 4.5rem, or 72 pixels at
  // a 16-pixel root size. The key mounts a new list for each tab.
  return (
    <>
      <Dialog open={open} onClose={onClose} title="我的文章" closeLabel="关闭内容管理" width={900} height={640}>
        <div className="flex h-full flex-col">
          <Tabs
            label="文章状态"
            tabs={TABS.map(({ value, label }) => ({ value, label: `${label}(${postsOf(value).length})` }))}
            value={tab}
            onChange={setTab}
            className="mt-2 mb-2 border-b border-line"
          />
          {posts.length === 0 ? (
            <EmptyState title="没有更多了~" className="grow" />
          ) : (
            <VirtualList
              key={tab}
              items={posts}
              itemKey={(post) => post.id}
              rowHeight={() => 72}
              className="-mx-3 min-h-0 grow"
            >
              {(post) => (
                <ManagedPostRow
                  post={post}
                  busy={busyIds.includes(post.id)}
                  onOpen={() => onOpen(post)}
                  onEdit={() => onEdit(post)}
                  onAction={(action) => (action === 'delete' ? setDeleting(post) : void act(post, action))}
                />
              )}
            </VirtualList>
          )}
        </div>
      </Dialog>
      <Dialog
        open={deleting !== undefined}
        onClose={closeQuestion}
        title="删除这篇内容？"
        closeOnBackdrop={false}
        width={420}
        footer={
          <>
            <Button onClick={closeQuestion}>取消</Button>
            <Button
              look="danger"
              onClick={() => {
                // Not awaited: the question closes at once, and the row is marked busy until the
                // deletion settles.
                if (deleting) void act(deleting, 'delete');
                closeQuestion();
              }}
            >
              确认删除
            </Button>
          </>
        }
      >
        <p className="wrap-anywhere text-muted">“{deleting?.title}”删除后无法恢复。</p>
      </Dialog>
    </>
  );
}
