/** Validates and uploads the file of a voice introduction. */

import { twoDigits } from '../../../kit/display/time-text.ts';
import type { CompanionProfile } from '../../../service/companion/companion.ts';
import { uploadMarketplaceFile } from '../../parts/upload.ts';

/**
 * The two profile fields that describe a recording, taken from the profile's type so that they
 * stay in step with it.
 */
export type VoiceIntro = Pick<CompanionProfile, 'voice_intro_key' | 'voice_intro_duration'>;

/** The accepted MIME types by file extension; the first is used for storing. */
const VOICE_INTRO_AUDIO_TYPES = new Map<string, [string, ...string[]]>([
  ['mp3', ['audio/mpeg', 'audio/mp3', 'audio/x-mp3']],
  ['m4a', ['audio/mp4', 'audio/m4a', 'audio/x-m4a']],
  ['ogg', ['audio/ogg', 'application/ogg']],
  ['wav', ['audio/wav', 'audio/wave', 'audio/x-wav', 'audio/vnd.wave']],
  // Chromium declares every `.webm` file on the disk as a video.
  ['webm', ['audio/webm', 'video/webm']],
]);

/**
 * Extensions come first, then one MIME type for each:
 * `.mp3,.m4a,.ogg,.wav,.webm,audio/mpeg,audio/mp4` and so on. A file dialog treats this as a hint,
 * so the file is still validated after it is chosen.
 */
export const VOICE_INTRO_ACCEPT = [
  ...[...VOICE_INTRO_AUDIO_TYPES.keys()].map((extension) => `.${extension}`),
  ...[...VOICE_INTRO_AUDIO_TYPES.values()].map(([type]) => type),
].join(',');

/**
 * In bytes: 10 × 1,048,576 = 10,485,760. A file of exactly this size passes.
 */
const LARGEST = 10 * 2 ** 20;
/**
 * Compared before rounding: 60 passes, while 60.2 is rejected.
 */
const LONGEST_SECONDS = 60;
const PROBE_MS = 15_000;
const NO_DURATION = '无法读取音频时长，请使用其他音频文件重试';

/** Returns the file with the MIME type used for storing. */
export function validateVoiceIntroFile(file: File): File {
  if (file.size === 0) throw new Error('音频文件为空，请重新选择');
  if (file.size > LARGEST) throw new Error('语音介绍不能超过10MB');
  // The greedy pattern cuts up to the last dot, so `my.voice.MP3` gives `mp3`.
  const types = VOICE_INTRO_AUDIO_TYPES.get(file.name.replace(/^.*\./s, '').toLowerCase());
  // Drops parameters: `audio/webm;codecs=opus` becomes `audio/webm`.
  const declared = file.type.replace(/;.*/, '').trim().toLowerCase();
  // An empty or generic type is accepted on the strength of the extension; a specific type has to
  // belong to that extension.
  if (!types || !['', 'application/octet-stream', ...types].includes(declared)) {
    throw new Error('请选择MP3、M4A、OGG、WAV或WebM音频');
  }
  const [type] = types;
  // A `File`'s type can't be changed, so a differing one needs a new `File` around the same
  // content.
  return file.type === type ? file : new File([file], file.name, { type, lastModified: file.lastModified });
}

/** The file's length in whole seconds, rounded up. */
export async function probeVoiceIntroDuration(file: File): Promise<number> {
  const audio = new Audio();
  const url = URL.createObjectURL(file);
  let timer: ReturnType<typeof setTimeout> | undefined;
  try {
    const seconds = await new Promise<number>((resolve, reject) => {
      // Rules out `NaN` before loading, `Infinity` for an unknown length, and zero.
      const isKnown = () => Number.isFinite(audio.duration) && audio.duration > 0;
      // Ends the wait if no event settles the promise; once it is settled, later calls have no
      // effect.
      timer = setTimeout(() => reject(new Error(NO_DURATION)), PROBE_MS);
      audio.onerror = () => reject(new Error('无法读取该音频，请选择可正常播放的文件'));
      audio.ondurationchange = () => isKnown() && resolve(audio.duration);
      audio.onloadedmetadata = () => {
        if (isKnown()) return resolve(audio.duration);
        try {
          // A recording without a duration in its header reports it only after seeking to its end.
          audio.currentTime = Number.MAX_SAFE_INTEGER;
        } catch {
          reject(new Error(NO_DURATION));
        }
      };
      audio.preload = 'metadata';
      audio.src = url;
    });
    if (seconds > LONGEST_SECONDS) throw new Error('语音介绍不能超过60秒，请剪辑后重新上传');
    return Math.ceil(seconds);
  } finally {
    clearTimeout(timer);
    // Handlers go first, as resetting the element below can fire events of its own. The URL is
    // revoked last, once the element has let go of it.
    Object.assign(audio, { onerror: null, ondurationchange: null, onloadedmetadata: null });
    audio.pause();
    audio.removeAttribute('src');
    audio.load();
    URL.revokeObjectURL(url);
  }
}

/**
 * Validation and probing come before the upload, so a file that fails either isn't sent. The
 * validated file is the one uploaded, since it carries the storing type.
 */
export async function uploadVoiceIntro(chosen: File): Promise<VoiceIntro> {
  const file = validateVoiceIntroFile(chosen);
  const voice_intro_duration = await probeVoiceIntroDuration(file);
  const voice_intro_key = await uploadMarketplaceFile(file, 'coach_voice', {
    compressImage: false,
    failureText: (status) => `语音上传失败（HTTP ${status}）`,
  });
  return { voice_intro_key, voice_intro_duration };
}

/** `1:05` */
export function formatVoiceIntroTime(time: number): string {
  // Rounds down and shows an unknown or negative time as zero: 65.9 becomes 65, hence one minute
  // and five seconds.
  const seconds = Number.isFinite(time) ? Math.max(0, Math.floor(time)) : 0;
  return `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`;
}
