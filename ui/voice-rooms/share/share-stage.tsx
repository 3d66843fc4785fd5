import type { MouseEvent, ReactNode } from 'react';
import type { TileParticipant } from '../tiles/participant-status.ts';
import { SharedScreen } from './shared-screen.tsx';
import type { ScreenShares } from './use-screen-shares.ts';

export interface ShareStageProps {
  shares: ScreenShares;
  participants: readonly TileParticipant[];
  ownerId: string;
  /** For a right click on the stage. */
  onMenu?: (participant: TileParticipant, event: MouseEvent) => void;
  onOpenEnergySupply: () => void;
  /** The grid, which the stage covers. */
  children: ReactNode;
}

/** Fills a `relative` parent with the grid, the staged share above it, and the settings of the user's own share. */
export function ShareStage({ shares, participants, ownerId, onMenu, children }: ShareStageProps) {
  const sharer = participants.find(({ id }) => id === shares.stagedId);
  return (
    <>
      <div className={`absolute inset-0 ${sharer ? 'invisible' : ''}`}>{children}</div>
      {sharer && (
        <div className="absolute inset-0 bg-window py-4">
          <SharedScreen
            key={sharer.id}
            mode="stage"
            participant={sharer}
            isOwner={sharer.id === ownerId}
            shares={shares}
            onContextMenu={onMenu && ((event) => onMenu(sharer, event))}
          />
        </div>
      )}
    </>
  );
}
