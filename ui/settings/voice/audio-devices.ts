import { useEffect, useState } from 'react';
import { debug } from '../../kit/debug.ts';
import { useStable } from '../../kit/hooks/use-stable.ts';

type Device = Pick<MediaDeviceInfo, 'kind' | 'deviceId' | 'label'>;

export const SYSTEM_DEVICE = '与系统一致';
const KIND_NAMES = { audioinput: '麦克风', audiooutput: '扬声器' };

const formatAudioDeviceLabel = (label: string): string =>
  label.replace(/^Default\s*-\s*/i, '默认 - ').replace(/^Communications\s*-\s*/i, '通讯 - ');

export function deviceOptions(devices: readonly Device[], kind: keyof typeof KIND_NAMES) {
  const options = devices
    .filter((device) => device.kind === kind)
    .map(({ deviceId, label }, index) => ({
      value: deviceId,
      label: formatAudioDeviceLabel(label) || `${KIND_NAMES[kind]} ${index + 1}`,
    }));
  // Without permission the platform lists a device with an empty id, which would duplicate the system default.
  return [{ value: '', label: SYSTEM_DEVICE }, ...options.filter(({ value }) => value)];
}

/** The machine's audio devices, kept up to date, and a function that enumerates them again. */
export function useAudioDevices(): [devices: Device[], enumerate: () => void] {
  const [devices, setDevices] = useState<Device[]>([]);
  const enumerate = useStable(() => {
    navigator.mediaDevices
      ?.enumerateDevices()
      .then(setDevices, (error) => debug('[VoiceTab] enumerateDevices 失败:', error));
  });
  useEffect(() => {
    enumerate();
    navigator.mediaDevices?.addEventListener('devicechange', enumerate);
    return () => navigator.mediaDevices?.removeEventListener('devicechange', enumerate);
  }, [enumerate]);
  return [devices, enumerate];
}
