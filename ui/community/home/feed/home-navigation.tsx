/*
 * Renders the bar above the feed: tabs that choose a column, the buttons passed in as children,
 * and the mark-as-read button. It holds no state of its own, so the selected tab and the unread
 * posts come in as props and clicks go back out through callbacks.
 */
import type { ReactNode } from 'react';
import { IconButton } from '../../../kit/controls/icon-button.tsx';
import { Tabs } from '../../../kit/controls/tabs.tsx';
import { Picture } from '../../../kit/display/picture.tsx';
import type { CommunityPost } from '../post.ts';
import { COMMUNITY_HOME_TABS, type HomeTab, postsOfTab } from './feed.ts';
import { UnreadDot } from './unread-dot.tsx';

interface HomeNavigationProps {
  tab: HomeTab;
  onTab: (tab: HomeTab) => void;
  unread: readonly CommunityPost[];
  onMarkAllRead: () => void;
  /** The moderators' buttons. */
  children: ReactNode;
}

export function HomeNavigation({ tab, onTab, unread, onMarkAllRead, children }: HomeNavigationProps) {
  const tabs = COMMUNITY_HOME_TABS.map(({ value, label }) => {
    // Unread posts are filtered per tab, so one post can count towards several tabs if
    // `postsOfTab` puts it in each.
    const count = postsOfTab(unread, value).length;
    // A count of 0 makes this `false`, which React renders as nothing. With 3 unread posts, the
    // dot on `latest` reads 3条未读内容 instead of repeating the tab's label.
    const dot = count > 0 && (
      <UnreadDot label={`${count}条未读${value === 'latest' ? '内容' : label}`} className="absolute top-0.5 -right-2" />
    );
    return {
      value,
      label: (
        <>
          {label}
          {dot}
        </>
      ),
    };
  });
  return (
    <nav aria-label="官方社区内容导航" className="flex h-18 items-center gap-2">
      <Tabs label="内容栏目" size="l" tabs={tabs} value={tab} onChange={onTab} className="mr-auto gap-7 pt-2" />
      {children}
      <IconButton label="一键已读" onClick={onMarkAllRead}>
        <Picture src="/images/channel/icon-mark-read.svg" className="size-5" />
      </IconButton>
    </nav>
  );
}
