import type { SelectOption } from '../../kit/controls/behaviour/select-search.ts';

/** The option for the default input, which the preferences store as an empty string. */
export const DEFAULT_MIC_OPTION = 'default';

export type InputDevice = Pick<MediaDeviceInfo, 'deviceId' | 'label'>;

export const toStoredMicDevice = (option: string): string => (option === DEFAULT_MIC_OPTION ? '' : option);

export const isMissing = (selection: string, devices: readonly InputDevice[]): boolean =>
  selection !== DEFAULT_MIC_OPTION && !devices.some(({ deviceId }) => deviceId === selection);

/** Devices have no label until microphone permission is granted. */
export const micOptions = (selection: string, devices: readonly InputDevice[]): SelectOption[] => [
  { value: DEFAULT_MIC_OPTION, label: '默认麦克风' },
  ...(isMissing(selection, devices) ? [{ value: selection, label: '当前麦克风（不可用）' }] : []),
  ...devices.map(({ deviceId, label }, place) => ({ value: deviceId, label: label || `麦克风 ${place + 1}` })),
];
