import { useEffect, useState } from 'react';
import { disposables } from '../../kit/disposables.ts';
import { systemClock } from '../../kit/flow.ts';
import { createStore, type Observable } from '../../kit/store.ts';
import { getVoicePrefs } from '../../service/preferences/voice-prefs.ts';
import { beforeSessionEnds } from '../../service/session/session-end.ts';
import { toast } from '../../service/window/toast-store.ts';
import { useVoiceSource } from '../react/use-voice.ts';
import type { VoiceContextValue } from '../voice.ts';
import { CloudRecording } from './cloud-recording.ts';
import { PanelVolumes } from './panel-volumes.ts';
import { startedRecordings } from './started-recordings.ts';

const createPanelMemory = (voice: Observable<VoiceContextValue>) => ({
  volumes: new PanelVolumes(voice, getVoicePrefs()),
  recording: new CloudRecording({ started: startedRecordings, toast, clock: systemClock }),
  /** The microphone test shows its access error only once. */
  micAccessFailureTold: createStore(false),
});

export type PanelMemory = ReturnType<typeof createPanelMemory>;

/** State that outlives one guild's panel. A running recording is stopped on unmount and on page unload. */
export function usePanelMemory(): PanelMemory {
  const voice = useVoiceSource();
  const [memory] = useState(() => createPanelMemory(voice));
  useEffect(() => memory.volumes.follow(), [memory]);
  useEffect(() => {
    const { recording } = memory;
    const owned = disposables();
    owned.add(recording.attach());
    owned.add(beforeSessionEnds(() => recording.abandon()));
    owned.listen(window, 'pagehide', () => void recording.abandon());
    return owned.dispose;
  }, [memory]);
  return memory;
}
