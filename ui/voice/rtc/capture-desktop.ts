import type { VoiceDeps } from '../deps.ts';

interface DesktopCapture {
  sourceId: string;
  width: number;
  height: number;
  frameRate: number;
  /** Also captures system audio. */
  withAudio: boolean;
}

/** Captures a window or a screen without asking the user. Only the desktop shell understands these constraints. */
export async function captureDesktop(devices: VoiceDeps['devices'], wanted: DesktopCapture): Promise<MediaStream> {
  if (!devices) throw new Error('No media devices');
  const { sourceId, width, height, frameRate, withAudio } = wanted;
  const mandatory = {
    chromeMediaSource: 'desktop',
    chromeMediaSourceId: sourceId,
    minWidth: width,
    maxWidth: width,
    minHeight: height,
    maxHeight: height,
    minFrameRate: frameRate,
    maxFrameRate: frameRate,
  };
  const audio = withAudio && { mandatory: { chromeMediaSource: 'desktop' } };
  return devices.getUserMedia({ video: { mandatory }, audio } as MediaStreamConstraints);
}

export function stopTracks(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}
