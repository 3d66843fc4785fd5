/*
 * Names the selected game's region and opens the dialog for changing region and node. A draft
 * choice stays inside the dialog; a confirmed one goes straight to the session, which starts the
 * acceleration with it.
 */
import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { GlobeIcon, RepeatIcon } from '../../kit/display/icons.ts';
import { useStore } from '../../kit/store.ts';
import type { GameSelection } from '../games/game-selection.ts';
import type { AcceleratorSession } from '../session/accelerator-session.ts';
import { SwitchNodeModal } from './switch-node-modal.tsx';

export function RegionBar({ selection, session }: { selection: GameSelection; session: AcceleratorSession }) {
  const { game, regions, region } = useStore(selection);
  // The one piece of state held here; game and regions come from the store.
  const [switching, setSwitching] = useState(false);
  // An empty server name also falls back to the prompt. The name is the key of the span below as
  // well, so a new name mounts a new element and its fade-in plays again.
  const name = region?.server_name || '选择区服';
  return (
    <div className="flex h-12 items-center gap-2 border-b border-line pr-2.5 pl-5">
      <GlobeIcon className="size-4.5 text-muted" />
      <span key={name} className="grow truncate font-medium transition-opacity duration-200 starting:opacity-0">
        {name}
      </span>
      <Button look="ghost" size="s" onClick={() => setSwitching(true)} className="text-accent">
        <RepeatIcon />
        切换区域和节点
      </Button>
      <SwitchNodeModal
        open={switching}
        onClose={() => setSwitching(false)}
        gameName={game?.name}
        regions={regions}
        selectedRegion={region}
        ensureSdkReady={session.ensureSdkReady}
        onConfirm={(chosen, node) => void session.startAcceleration(chosen, node)}
      />
    </div>
  );
}
