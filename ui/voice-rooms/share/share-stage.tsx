/*
 * Covers the grid of a voice view with the staged share and hosts the picker for the user's own
 * share. `shares` drives both: `stagedId` selects the participant to show, and `settingsOpen`
 * opens the picker. Confirming the picker replaces the running share with a new one.
 */
import type { MouseEvent, ReactNode } from 'react';
import { onDemand } from '../../kit/on-demand.tsx';
import { toast } from '../../service/window/toast-store.ts';
import { useVoice, useVoiceSource } from '../../voice/react/use-voice.ts';
import type { ScreenShareOptions } from '../../voice/voice.ts';
import type { TileParticipant } from '../tiles/participant-status.ts';
import { SharedScreen } from './shared-screen.tsx';
import type { ScreenShares } from './use-screen-shares.ts';

const ScreenSharePicker = onDemand(
  async () => (await import('../../voice/share/screen-share-picker.tsx')).ScreenSharePicker,
);

interface ShareStageProps {
  shares: ScreenShares;
  participants: readonly TileParticipant[];
  ownerId: string;
  /** Called on a right click on the stage. */
  onMenu?: (participant: TileParticipant, event: MouseEvent) => void;
  onOpenEnergySupply: () => void;
  /** The grid, which the stage covers. */
  children: ReactNode;
}

/** Fills a `relative` parent with the grid, the staged share above it, and the settings of the user's own share. */
export function ShareStage({ shares, participants, ownerId, onMenu, onOpenEnergySupply, children }: ShareStageProps) {
  // Undefined when nothing is staged, and also when the staged sharer is not among the
  // participants. The grid stays visible in both cases.
  const sharer = participants.find(({ id }) => id === shares.stagedId);
  const voice = useVoiceSource();
  const running = useVoice((now) => now.screenProfile);

  async function restart(options: ScreenShareOptions) {
    try {
      // The running share has to end before the next one starts. If stopping fails, nothing is
      // started; if starting fails, the old share has already ended and only the toast tells the
      // user.
      await voice.get().stopScreenShare();
      await voice.get().startScreenShare(options);
    } catch (error) {
      console.error(`[${shares.tag}] 更新屏幕共享设置失败:`, error);
      toast('error', '更新屏幕共享设置失败，请重试');
    }
  }

  // The covered grid is made invisible but stays mounted, so its tiles keep their state while a
  // share is staged.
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
      <ScreenSharePicker
        open={shares.settingsOpen}
        running={running}
        onClose={() => shares.setSettingsOpen(false)}
        onOpenEnergySupply={onOpenEnergySupply}
        onStart={({ source, ...quality }) => void restart({ ...quality, sourceId: source?.id })}
      />
    </>
  );
}
