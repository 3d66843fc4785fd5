// Captures one program's audio, for the background music of a voice channel.
import { app, BrowserWindow } from 'electron';
import { audioCaptureSubscription, IpcChannels } from '../../../bridge/channels.ts';
import type { CapturedSound, CapturePermission, SoundingProcess } from '../../../bridge/payloads.ts';
import { answer, listen, sendTo } from '../ipc.ts';
import { lifecycle } from '../shell.ts';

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

  /** The subscribed windows, by subscription. */
  const listeners = new Map<string, BrowserWindow>();
  /** Also ends a start that is still under way. */
  const stopIfUnheard = () => {
    for (const [id, window] of listeners) if (window.isDestroyed()) listeners.delete(id);
    if (listeners.size === 0) void capture.stopCapture();
  };
  const hear = (sound: CapturedSound) => {
    for (const [id, window] of listeners) sendTo(window, audioCaptureSubscription('audio-data', id).EVENT, sound);
    stopIfUnheard();
  };
  // A closed window can't unsubscribe, and the next sound may be long in coming.
  lifecycle.on('main-closed', stopIfUnheard);

  const { audioCapture } = IpcChannels;
  answer(audioCapture.IS_PLATFORM_SUPPORTED, () => capture.isPlatformSupported());
  answer(audioCapture.CHECK_PERMISSION, () => capture.checkPermission());
  answer(audioCapture.REQUEST_PERMISSION, () => capture.requestPermission());
  answer(audioCapture.GET_PROCESS_LIST, () => capture.getProcessList());
  answer(audioCapture.START_CAPTURE, (_event, pid) => capture.startCapture(pid, hear));
  answer(audioCapture.STOP_CAPTURE, () => capture.stopCapture());
  answer(audioCapture.IS_CAPTURING, () => capture.isCapturing());

  const { ON, OFF, OFF_ALL } = audioCaptureSubscription('audio-data');
  listen(ON, ({ sender }, id) => {
    const window = BrowserWindow.fromWebContents(sender);
    if (window) listeners.set(id, window);
  });
  listen(OFF, (_event, id) => {
    listeners.delete(id);
    stopIfUnheard();
  });
  listen(OFF_ALL, ({ sender }) => {
    for (const [id, { webContents }] of listeners) if (webContents === sender) listeners.delete(id);
    stopIfUnheard();
  });
}
