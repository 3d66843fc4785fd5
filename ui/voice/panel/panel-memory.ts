import { useEffect, useState } from 'react';
import { disposables } from '../../kit/disposables.ts';
import { systemClock } from '../../kit/flow.ts';
import { createStore } from '../../kit/store.ts';
import { beforeSessionEnds } from '../../service/session/session-end.ts';
import { toast } from '../../service/window/toast-store.ts';
import { CloudRecording } from './cloud-recording.ts';
import { startedRecordings } from './started-recordings.ts';

const createPanelMemory = () => ({
  recording: new CloudRecording({ started: startedRecordings, toast, clock: systemClock }),
  /** The microphone test shows its access error only once. */
  micAccessFailureTold: createStore(false),
});

export type PanelMemory = ReturnType<typeof createPanelMemory>;

/** State that outlives one guild's panel. A running recording is stopped on unmount and on page unload. */
export function usePanelMemory(): PanelMemory {
  const [memory] = useState(createPanelMemory);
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
