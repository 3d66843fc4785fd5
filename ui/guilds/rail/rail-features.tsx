/*
 * Adds the accelerator and the energy supply entries to the rail, depending on the service's
 * configuration. The accelerator's status lives in one query cache entry, which both polling and
 * the desktop process's pushes write to, and its entry lights up and pulses while the status is
 * "running". The energy overlay's open state is kept here, apart from its entry.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { BoltIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { EnergySupplyOverlay } from '../../screens.ts';
import { desktop } from '../../service/desktop.ts';
import { queryClient } from '../../service/query-client.ts';
import { isRuntimeNavigationVisible, useClientOperationsConfig } from '../../service/runtime-config.ts';
import { RailEntry } from './rail-entry.tsx';

interface RailFeaturesProps {
  path: string;
  onOpenAccelerator: () => void;
}

/** The rail's entries other than guilds, each shown only if the service enables it. */
export function RailFeatures({ path, onOpenAccelerator }: RailFeaturesProps) {
  const { isEnabled, section } = useClientOperationsConfig();
  const [energyOpen, setEnergyOpen] = useState(false);
  // Both conditions must hold: the feature is enabled, and the navigation section of the
  // configuration shows it.
  const offered = (key: 'accelerator_service' | 'energy_supply_station') =>
    isEnabled(key) && isRuntimeNavigationVisible(section('navigation'), key);
  return (
    <>
      {offered('accelerator_service') && (
        <AcceleratorEntry active={path === '/accelerator'} onOpen={onOpenAccelerator} />
      )}
      {offered('energy_supply_station') && (
        <RailEntry label="能量补给站" look="bare" onClick={() => setEnergyOpen(true)}>
          <Picture src="/images/home/icon-energy-badge.svg" className="size-5.5" />
        </RailEntry>
      )}
      <EnergySupplyOverlay open={energyOpen} onClose={() => setEnergyOpen(false)} />
    </>
  );
}

/**
 * A component of its own, so the status is polled only while the entry is offered.
 */
function AcceleratorEntry({ active, onOpen }: { active: boolean; onOpen: () => void }) {
  const running = useAcceleratorStatus() === 'running';
  return (
    <RailEntry label="加速器" look="bare" lit={running} onClick={onOpen}>
      {running && (
        <span className={`absolute inset-0 rounded-m bg-accent-soft shadow-[0_0_14px_var(--color-accent)] ${pulse}`} />
      )}
      <BoltIcon className={`size-5.5 ${running || active ? 'text-accent' : 'text-muted'} ${running ? pulse : ''}`} />
    </RailEntry>
  );
}

/**
 * Shared by the glow and the bolt, so both pulse with the same duration and easing.
 */
const pulse = 'animate-pulse [animation-duration:1.4s] [animation-timing-function:ease-in-out]';

/**
 * The query and the push handler must use the same key, or pushed statuses would never reach the
 * component.
 */
const statusKey = ['accelerator-status'];

/** Pushed by the desktop process, and also queried in case a push was missed. */
function useAcceleratorStatus(): string {
  // Until the first answer or push arrives, the status counts as "idle", so the entry starts
  // unlit.
  const { data = 'idle' } = useQuery({
    queryKey: statusKey,
    queryFn: async (): Promise<string> => (await desktop.accelerator?.getStatus()) ?? 'idle',
    enabled: desktop.accelerator !== undefined,
    refetchInterval: 5000,
    refetchIntervalInBackground: true,
    meta: { silent: true },
    networkMode: 'always',
  });
  // Writing to the cache rerenders the entry without another request. The effect returns the
  // result of onStatusChange, which React then uses as the cleanup; without an accelerator that is
  // undefined, and there is nothing to clean up.
  useEffect(() => desktop.accelerator?.onStatusChange((status) => queryClient.setQueryData(statusKey, status)), []);
  return data;
}
