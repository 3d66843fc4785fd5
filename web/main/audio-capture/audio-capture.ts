// Captures one program's audio, for the background music of a voice channel.
import { app } from 'electron';
import { audioCaptureSubscription, IpcChannels } from '../../../bridge/channels.ts';
import type { CapturedSound, CapturePermission, SoundingProcess } from '../../../bridge/payloads.ts';
import { answer, listen, MAIN_ONLY, sendTo } from '../ipc.ts';
import { lifecycle, shell } from '../shell.ts';

/** What captures audio on this platform. */
export interface AudioCapture {
  isPlatformSupported(): boolean;
  checkPermission(): CapturePermission | Promise<CapturePermission>;
  /** Prompts the user where the system requires it. */
  requestPermission(): CapturePermission | Promise<CapturePermission>;
  /** The programs that are playing audio. */
  getProcessList(): SoundingProcess[] | Promise<SoundingProcess[]>;
  /** One program at a time; true if the capture started. */
  startCapture(pid: number, onSound: (sound: CapturedSound) => void): boolean | Promise<boolean>;
  stopCapture(): void | Promise<void>;
  isCapturing(): boolean;
}

export async function registerAudioCapture(): Promise<void> {
  let capture: AudioCapture;
  try {
    capture = (await import('./windows-capture.ts')).default;
  } catch (error) {
    console.warn('[AudioCapture] 背景伴奏原生模块加载失败，已禁用背景伴奏功能:', error);
    return;
  }
  app.on('will-quit', () => void capture.stopCapture());

  /** The main window's subscriptions. */
  const listeners = new Set<string>();
  /** Also ends a start that is still under way. */
  const stopIfUnheard = () => {
    if (listeners.size === 0) void capture.stopCapture();
  };
  const hear = (sound: CapturedSound) => {
    for (const id of listeners)
      sendTo(shell.windows.MainWindow, audioCaptureSubscription('audio-data', id).EVENT, sound);
  };
  const forgetAll = () => {
    listeners.clear();
    stopIfUnheard();
  };
  // A closed window can't unsubscribe.
  lifecycle.on('main-closed', forgetAll);

  const { audioCapture } = IpcChannels;
  answer(audioCapture.IS_PLATFORM_SUPPORTED, () => capture.isPlatformSupported(), MAIN_ONLY);
  answer(audioCapture.CHECK_PERMISSION, () => capture.checkPermission(), MAIN_ONLY);
  answer(audioCapture.REQUEST_PERMISSION, () => capture.requestPermission(), MAIN_ONLY);
  answer(audioCapture.GET_PROCESS_LIST, () => capture.getProcessList(), MAIN_ONLY);
  answer(audioCapture.START_CAPTURE, (_event, pid) => capture.startCapture(pid, hear), MAIN_ONLY);
  answer(audioCapture.STOP_CAPTURE, () => capture.stopCapture(), MAIN_ONLY);
  answer(audioCapture.IS_CAPTURING, () => capture.isCapturing(), MAIN_ONLY);

  const { ON, OFF, OFF_ALL } = audioCaptureSubscription('audio-data');
  listen(ON, (_event, id) => void listeners.add(id), MAIN_ONLY);
  listen(
    OFF,
    (_event, id) => {
      listeners.delete(id);
      stopIfUnheard();
    },
    MAIN_ONLY,
  );
  listen(OFF_ALL, forgetAll, MAIN_ONLY);
}
