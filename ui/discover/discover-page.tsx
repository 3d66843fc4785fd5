import { type ReactNode, use, useState } from 'react';
import { useDocumentTitle } from '../kit/hooks/use-document-title.ts';
import { useStable } from '../kit/hooks/use-stable.ts';
import { PaneShown } from '../kit/layers/opening.tsx';
import { onDemand } from '../kit/on-demand.tsx';
import { type Router, useRoute, useRouter } from '../kit/router.ts';
import { ComradeServices } from '../screens.ts';
import { isRuntimeNavigationVisible, useClientOperationsConfig } from '../service/runtime-config.ts';
import { DiscoverContent } from './discover-content.tsx';
import { DiscoverNav } from './discover-nav.tsx';
import { DiscoverPane } from './discover-pane.tsx';
import {
  addressOfTab,
  addressWithout,
  DEFAULT_TAB,
  type DiscoverTab,
  type RequestKey,
  requestedId,
  resolveTab,
} from './discover-route.ts';

const UniversityCommunity = onDemand(
  async () => (await import('./university/university-community.tsx')).UniversityCommunity,
);

/** The URL's query parameters; undefined while another route is shown, since they then belong to that route. */
function currentQuery(router: Router): URLSearchParams | undefined {
  const { pattern, address } = router.get();
  return pattern === '/discover' ? new URL(address, location.href).searchParams : undefined;
}

/** The page's own query; while another route is shown, the last one. */
function useDiscoverQuery(): URLSearchParams {
  // The page stays mounted behind other routes. This context renders it anew as it is shown again: otherwise the panes'
  // effects would first run with the query of the last visit.
  use(PaneShown);
  const { pattern, address } = useRoute();
  const [last, setLast] = useState('');
  const query = pattern === '/discover' ? new URL(address, location.href).search : last;
  if (query !== last) setLast(query);
  return new URLSearchParams(query);
}

export default function DiscoverPage() {
  const router = useRouter();
  const query = useDiscoverQuery();
  const { isEnabled, section } = useClientOperationsConfig();
  const offersUniversities =
    isEnabled('university_community') && isRuntimeNavigationVisible(section('navigation'), 'university_community');
  const hidden: DiscoverTab[] = offersUniversities ? [] : ['university-community'];
  const activeTab = resolveTab(query.get('tab'), hidden);
  const [mounted, setMounted] = useState<readonly DiscoverTab[]>([DEFAULT_TAB]);
  if (!mounted.includes(activeTab)) setMounted([...mounted, activeTab]);

  useDocumentTitle('ZOVO - 发现');

  /** A pane may report late, when the URL already requests another id or the user has left the page. */
  const endRequest = (key: RequestKey) => (id: number) => {
    const current = currentQuery(router);
    if (current && requestedId(current, key) === id) void router.replace(addressWithout(current, key));
  };
  const onCoachHandled = useStable(endRequest('coach_id'));
  const onBountyHandled = useStable(endRequest('bounty'));

  const pane = (tab: DiscoverTab, content: ReactNode) =>
    mounted.includes(tab) && (
      <DiscoverPane tab={tab} active={tab === activeTab}>
        {content}
      </DiscoverPane>
    );

  return (
    <div className="flex h-full">
      <DiscoverNav
        activeTab={activeTab}
        hiddenItems={hidden}
        onTabChange={(tab) => void router.replace(addressOfTab(query, tab))}
      />
      <div className="relative isolate min-w-0 grow overflow-clip">
        {pane('team-lobby', <DiscoverContent activeTab="team-lobby" />)}
        {pane('featured-channel', <DiscoverContent activeTab="featured-channel" />)}
        {pane('university-community', <UniversityCommunity />)}
        {pane(
          'companion-service',
          <ComradeServices
            kind="companions"
            active={activeTab === 'companion-service'}
            requestedCoachId={requestedId(query, 'coach_id')}
            onRequestedCoachHandled={onCoachHandled}
          />,
        )}
        {pane(
          'bounty-hall',
          <ComradeServices
            kind="bounties"
            active={activeTab === 'bounty-hall'}
            requestedBountyId={requestedId(query, 'bounty')}
            onRequestedBountyHandled={onBountyHandled}
          />,
        )}
      </div>
    </div>
  );
}
