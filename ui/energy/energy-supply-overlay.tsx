import { onDemand } from '../kit/on-demand.tsx';
import { getApiAcceleratorRemainQueryKey } from '../service/operations/accelerator.ts';
import { queryClient } from '../service/query-client.ts';
import { useShopFeedPager } from './feed/feed-pager.ts';

export interface EnergySupplyOverlayProps {
  open: boolean;
  onClose: () => void;
}

const Station = onDemand(async () => (await import('./station/station.tsx')).Station);

/** The feed loads on mount and persists across openings; the station's code is loaded at the first opening. */
export function EnergySupplyOverlay(props: EnergySupplyOverlayProps) {
  const upperFeed = useShopFeedPager();
  const lowerFeed = useShopFeedPager();
  const close = () => {
    // A purchase whose response was lost may have added accelerator time too.
    void queryClient.invalidateQueries({ queryKey: getApiAcceleratorRemainQueryKey() });
    props.onClose();
  };
  return <Station {...props} onClose={close} upperFeed={upperFeed} lowerFeed={lowerFeed} />;
}
