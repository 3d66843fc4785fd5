import { useCallback, useEffect, useState } from 'react';
import { logFailure } from '../panel/log-failure.ts';
import { DEFAULT_MIC_OPTION, type InputDevice } from './mic-options.ts';

/** The microphones, kept up to date while `open`. */
export function useAudioInputDevices(open: boolean): { devices: InputDevice[]; refresh: () => void } {
  const [devices, setDevices] = useState<InputDevice[]>([]);
  const refresh = useCallback(() => {
    navigator.mediaDevices?.enumerateDevices().then((all) => {
      setDevices(all.filter(({ kind, deviceId }) => kind === 'audioinput' && deviceId !== DEFAULT_MIC_OPTION));
    }, logFailure('枚举麦克风设备失败:'));
  }, []);
  useEffect(() => {
    if (!open) return;
    refresh();
    navigator.mediaDevices?.addEventListener('devicechange', refresh);
    return () => {
      navigator.mediaDevices?.removeEventListener('devicechange', refresh);
      // Clear the list: at the next opening a stale one would show a newly chosen device as missing.
      setDevices([]);
    };
  }, [open, refresh]);
  return { devices, refresh };
}
