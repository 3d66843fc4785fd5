/*
 * Runs one microphone test per opening and selection, and remembers whether any sound was heard. A
 * changed dependency disposes of the old run, which clears `heard` and releases the microphone,
 * before the next starts. `onOpen` must therefore keep its identity between renders.
 */
import { useEffect, useState } from 'react';
import { debug } from '../../kit/debug.ts';
import { disposables } from '../../kit/disposables.ts';
import { type Store, useStore } from '../../kit/store.ts';
import { toast } from '../../service/window/toast-store.ts';
import { logFailure } from '../panel/log-failure.ts';
import { MicLevelMeter } from './mic-level-meter.ts';
import { toStoredMicDevice } from './mic-options.ts';

/**
 * One step off the centre of 128 gives 2.2/128, about 0.017, and stays unheard; two steps give
 * about 0.034.
 */
const HEARD_ABOVE = 0.02;

/** Meters the selected microphone while `active`. `heard` resets on every opening and every selection. */
export function useMicTest(active: boolean, selection: string, onOpen: () => void, failureTold: Store<boolean>) {
  const [meter] = useState(() => new MicLevelMeter());
  const [heard, setHeard] = useState(false);
  useEffect(() => {
    if (!active) return;
    const owned = disposables();
    owned.add(() => setHeard(false));
    const stopWaiting = owned.add(
      meter.level.subscribe(() => {
        if (meter.level.get() <= HEARD_ABOVE) return;
        // One loud frame is enough, so later silence doesn't take the result back.
        stopWaiting();
        setHeard(true);
      }),
    );
    const release = meter.start(toStoredMicDevice(selection), {
      onOpen() {
        debug('[VoiceControlPanel] 试麦已接入麦克风设备:', selection);
        onOpen();
      },
      onFail(error) {
        logFailure('试麦接入麦克风失败:')(error);
        if (!navigator.mediaDevices?.getUserMedia) toast('error', '当前环境不支持麦克风访问');
        else if (!failureTold.get()) toast('error', '无法访问麦克风，请检查系统权限');
        failureTold.set(true);
      },
    });
    owned.add(release);
    return owned.dispose;
  }, [active, selection, onOpen, failureTold, meter]);
  // `level` is handed out as a store, so its changes on every frame don't re-render the caller.
  return { level: meter.level, status: useStore(meter.status), heard };
}
