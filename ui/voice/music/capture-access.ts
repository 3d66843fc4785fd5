// Support and permission checks for capturing a program's audio, shared by the engine and the picker.
import type { Bridge } from '../../../bridge/channels.ts';

type ProcessCapture = Bridge['processAudioCapture'];

export const DESKTOP_ONLY = '伴奏采集仅桌面端可用';
export const UNSUPPORTED = '当前系统不支持伴奏采集（需 Windows 10+ 或 macOS 14.4+）';
export const NOT_PERMITTED = '需系统录音权限：请在系统设置 → 隐私与安全性 → 系统录音中授权';

/** A failed check counts as supported: the next step reports the broken bridge. */
export const isSupported = (capture: ProcessCapture): Promise<boolean> =>
  capture.isPlatformSupported().catch(() => true);

/** Requests the permission if it is missing. */
export const isPermitted = async (capture: ProcessCapture): Promise<boolean> =>
  (await capture.checkPermission()).status === 'authorized' ||
  (await capture.requestPermission()).status === 'authorized';
