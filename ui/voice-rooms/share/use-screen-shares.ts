import { useMemo, useState } from 'react';
import { useVoice, useVoiceSource } from '../../voice/react/use-voice.ts';
import { DISMISSED_STAGE, EMPTY_STAGE, settleStage } from './stage-choice.ts';

/** The shared screens of a voice view. It stays the same object until one of its values changes. */
export interface ScreenShares {
  myId: string;
  /** The view's name in the log. */
  tag: string;
  sharers: readonly string[];
  /** The sharers being watched live, including the user's own share. */
  watched: readonly string[];
  stagedId?: string;
  settingsOpen: boolean;
  putOnStage(id: string): void;
  leaveStage(): void;
  /** Stops the user's own share, or stops watching another user's. */
  stop(id: string): void;
  setSettingsOpen(open: boolean): void;
}

/** `const shares = useScreenShares(myId, 'RoomVoiceView');` for `ParticipantCell` and `ShareStage`. */
export function useScreenShares(myId: string, tag: string): ScreenShares {
  const voice = useVoiceSource();
  const sharing = useVoice((now) => now.screenSharing) && myId !== '';
  const remote = useVoice((now) => now.remoteScreenSharers);
  const subscribed = useVoice((now) => now.subscribedScreenSharers);
  const sharers = useMemo(() => (sharing ? [myId, ...remote] : remote), [sharing, myId, remote]);
  const watched = useMemo(() => (sharing ? [myId, ...subscribed] : subscribed), [sharing, myId, subscribed]);

  const [chosen, setChosen] = useState(EMPTY_STAGE);
  const stage = settleStage(chosen, watched);
  if (stage !== chosen) setChosen(stage);
  const stagedId = stage.id !== undefined && sharers.includes(stage.id) ? stage.id : undefined;

  const [settingsOpen, setSettingsOpen] = useState(false);
  if (settingsOpen && !sharing) setSettingsOpen(false);

  return useMemo(() => {
    async function stopOwn() {
      try {
        await voice.get().stopScreenShare();
        await voice.get().notifyShareStopped();
      } catch (error) {
        console.error(`[${tag}] 停止共享失败:`, error);
      }
    }
    return {
      myId,
      tag,
      sharers,
      watched,
      stagedId,
      settingsOpen,
      setSettingsOpen,
      putOnStage: (id) => setChosen({ id, dismissed: false }),
      leaveStage: () => setChosen(DISMISSED_STAGE),
      stop(id) {
        if (id === stagedId) setChosen(DISMISSED_STAGE);
        if (id === myId) void stopOwn();
        else voice.get().unsubscribeScreenSharer(id);
      },
    };
  }, [voice, myId, tag, sharers, watched, stagedId, settingsOpen]);
}
