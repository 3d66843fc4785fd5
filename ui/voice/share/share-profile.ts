import type { ScreenShareOptions } from '../voice.ts';

type Size = { width: number; height: number };

/** In kbps, by frame rate. */
const SCREEN_SHARE_BITRATES = { 15: 1200, 30: 3000, 60: 4000 };

export function captureSize({ resolution }: ScreenShareOptions, display: Size): Size {
  if (resolution === '720p') return { width: 1280, height: 720 };
  if (resolution === '1080p') return { width: 1920, height: 1080 };
  return { width: display.width, height: display.height };
}

/** The SDK has named profiles for two of the combinations. */
export function shareProfile(options: ScreenShareOptions, display: Size) {
  const { resolution, frameRate } = options;
  if (frameRate === 30 && (resolution === '720p' || resolution === '1080p')) return `${resolution}_2` as const;
  return { ...captureSize(options, display), frameRate, bitrate: SCREEN_SHARE_BITRATES[frameRate] };
}
