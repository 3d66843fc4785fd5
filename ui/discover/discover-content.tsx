import { memo } from 'react';
import { onDemand } from '../kit/on-demand.tsx';
import { TeamLobby } from './lobby/team-lobby.tsx';

const HotCommunities = onDemand(async () => (await import('./hot-communities.tsx')).HotCommunities);

/** The lobby is part of the first screen; the hot communities load when their tab is first opened. */
export const DiscoverContent = memo(({ activeTab }: { activeTab: 'team-lobby' | 'featured-channel' }) =>
  activeTab === 'team-lobby' ? <TeamLobby /> : <HotCommunities />,
);
