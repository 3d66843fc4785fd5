/*
 * Draws the column of discover tabs, without the hidden ones. It keeps no state: the parent passes
 * the active tab, and a click reports the tab's id through `onTabChange`. `aria-pressed` announces
 * the active tab and also gives a masked icon its accent colour.
 */
import { Row } from '../kit/controls/row.tsx';
import { FireIcon, SchoolIcon } from '../kit/display/icons.ts';
import { Tag } from '../kit/display/tag.tsx';
import { DISCOVER_TABS, type DiscoverTab } from './discover-route.ts';

interface DiscoverNavProps {
  activeTab: DiscoverTab;
  onTabChange: (tab: DiscoverTab) => void;
  /**
   * `DiscoverPage` passes the same list to `resolveTab`, so a hidden tab doesn't become the active
   * one, which would leave no row marked.
   */
  hiddenItems: readonly DiscoverTab[];
}

/** The border is inside the 160 px: on Windows the lobby's three rail columns have no pixel to spare. */
export function DiscoverNav({ activeTab, onTabChange, hiddenItems }: DiscoverNavProps) {
  // Preventing the default of `mousedown` keeps a mouse press from moving the focus to the row.
  // The click still fires, and the keyboard can still focus it.
  return (
    <nav aria-label="发现" className="flex w-40 shrink-0 flex-col gap-1 border-line border-r bg-panel px-2">
      <h1 className="mt-3 mb-2 flex h-14 items-center px-2.5 text-title font-semibold">发现</h1>
      {DISCOVER_TABS.filter(({ id }) => !hiddenItems.includes(id)).map((tab) => (
        <Row
          key={tab.id}
          on={tab.id === activeTab}
          aria-pressed={tab.id === activeTab}
          icon={<DiscoverTabIcon tab={tab.id} />}
          end={
            'badge' in tab ? (
              <Tag tone="danger" className="px-1 text-[10px] font-bold">
                {tab.badge}
              </Tag>
            ) : undefined
          }
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => onTabChange(tab.id)}
          className="h-10 gap-1.5 px-2"
        >
          {tab.label}
        </Row>
      ))}
    </nav>
  );
}

/**
 * The early returns in `DiscoverTabIcon` leave just these tabs, so the type check reports a new
 * tab that has neither an icon component nor a mask here.
 */
const MASKS = {
  'team-lobby': '/images/channel/icon-recruit.svg',
  'bounty-hall': '/images/channel/icon-trophy.svg',
  'companion-service': '/images/discover/icon-user.svg',
};

function DiscoverTabIcon({ tab }: { tab: DiscoverTab }) {
  if (tab === 'university-community') return <SchoolIcon className="size-5" />;
  if (tab === 'featured-channel') return <FireIcon className="size-5" />;
  return (
    <span
      style={{ mask: `url(${MASKS[tab]}) center / contain no-repeat` }}
      className="size-5 shrink-0 bg-current in-aria-pressed:text-accent forced-colors:bg-[ButtonText]"
    />
  );
}
