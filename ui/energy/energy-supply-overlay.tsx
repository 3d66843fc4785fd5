import { onDemand } from '../kit/on-demand.tsx';
import { useShopFeedPager } from './feed/feed-pager.ts';

export interface EnergySupplyOverlayProps {
  open: boolean;
  onClose: () => void;
}

const Station = onDemand(async () => (await import('./station/station.tsx')).Station);

/** The feed starts with the host and outlasts every opening; the station's own code waits for the first one. */
export function EnergySupplyOverlay(props: EnergySupplyOverlayProps) {
  const upperFeed = useShopFeedPager();
  const lowerFeed = useShopFeedPager();
  return <Station {...props} upperFeed={upperFeed} lowerFeed={lowerFeed} />;
}
