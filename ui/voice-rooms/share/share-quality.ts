import type { ScreenShareOptions } from '../../voice/voice.ts';

type Quality = Pick<ScreenShareOptions, 'resolution' | 'frameRate'>;

/** Edition, resolution and frame rate. Only the user's own share has a profile. */
export function shareQuality(profile?: Quality | null): [string, string, string] {
  const { resolution = 'original', frameRate = 30 } = profile ?? {};
  const isScaled = resolution === '720p' || resolution === '1080p';
  const isStandard = !profile || (isScaled && frameRate === 30);
  return [isStandard ? '标准版' : '自定义', isScaled ? resolution : '原画', `${frameRate}帧`];
}
