/*
 * Shows a guild's posts as one-line rows and, on the latest tab, introductions below them that
 * unfold in place. `GuildFeed` passes its own props on to `PostList` together with the row
 * component that draws each entry. A tab without posts gets a message instead, except the latest
 * one, which still has the introductions to show.
 */
import { memo, useState } from 'react';
import { EmptyState } from '../../../kit/display/empty-state.tsx';
import { ChevronDownIcon, ChevronRightIcon } from '../../../kit/display/icons.ts';
import { Picture } from '../../../kit/display/picture.tsx';
import { Tag } from '../../../kit/display/tag.tsx';
import { communityPostDestinationLabel } from '../post.ts';
import { type FeedEntryProps, type FeedProps, PostList } from './post-list.tsx';
import { UnreadDot } from './unread-dot.tsx';

/**
 * Needs no text for `latest`, which `GuildFeed` rules out before the lookup. A new destination
 * needs an entry here.
 */
const EMPTY = { activity: '暂无社区活动', announcement: '暂无官方公告', guide: '暂无游戏攻略' };

/**
 * The titles must be unique, as they serve both as React keys and to tell which introduction is
 * open.
 */
const COMMUNITY_INTRO_ITEMS = [
  { title: '找到合拍的队友', text: '在组队大厅按游戏、段位和标签挑选房间，或者自己开一间，等合适的人上车。' },
  {
    title: '语音房间，随进随聊',
    text: '自由麦适合开黑闲聊；切换到主持模式后，只有麦位上的成员可以发言，办活动也不乱。',
  },
  { title: '攒能量，换好礼', text: '完成每日任务就能获得能量，在能量补给站兑换头像框等奖励。' },
  { title: '把想法告诉我们', text: '遇到问题或者有新点子，可以在设置的「帮助与反馈」里写给官方团队。' },
];

const ROW = 'flex w-full items-center gap-3 px-3 text-left -outline-offset-2 transition-colors hover:bg-raised/60';

/** The compact feed of an ordinary guild. */
export function GuildFeed(feed: FeedProps) {
  const { tab, posts } = feed;
  // The title of the open introduction, so opening one closes another. It is held here rather than
  // in the list, and therefore outlasts a change of tab.
  const [openIntro, setOpenIntro] = useState<string>();
  if (tab !== 'latest' && posts.length === 0) return <EmptyState title={EMPTY[tab]} className="py-20" />;
  return (
    <>
      <PostList key={tab} {...feed} entry={CommunityFeedRow} />
      {tab === 'latest' &&
        COMMUNITY_INTRO_ITEMS.map(({ title, text }) => {
          const open = title === openIntro;
          return (
            <div key={title} className="border-b border-line">
              <button
                type="button"
                aria-expanded={open}
                onClick={() => setOpenIntro(open ? undefined : title)}
                className={`${ROW} h-15 text-lead ${open ? '' : 'text-muted'}`}
              >
                <ChevronDownIcon className={`text-faint transition-transform ${open ? 'rotate-180' : ''}`} />
                {title}
              </button>
              {open && <p className="pr-3 pb-4 pl-11 text-muted">{text}</p>}
            </div>
          );
        })}
    </>
  );
}

/**
 * Memoized, so a row is drawn again only when one of its props changes; an `onOpen` created anew
 * at each render would defeat that.
 */
const CommunityFeedRow = memo(({ item, unread, onOpen }: FeedEntryProps) => (
  <button type="button" onClick={() => onOpen(item)} className={`${ROW} min-h-19.5 border-b border-line`}>
    {item.pinned ? (
      <Picture src="/images/channel/icon-pinned.svg" alt="置顶" className="size-5 shrink-0" />
    ) : (
      <ChevronRightIcon className="text-faint" />
    )}
    <Tag tone="quiet" className="relative h-6 px-2 text-hint">
      {communityPostDestinationLabel(item)}
      {unread && <UnreadDot className="absolute -top-0.5 -right-0.5" />}
    </Tag>
    <span className="truncate text-lead font-medium">{item.title}</span>
  </button>
));
