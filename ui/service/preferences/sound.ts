/** The short sound cues, and which of them the user wants to hear. */

import { clamp } from '../../kit/clamp.ts';
import { createStore } from '../../kit/store.ts';
import { onStoredElsewhere, readStored, userKey, writeStored } from '../storage.ts';

export const SOUND_NAMES = [
  'message-sent',
  'message-received',
  'voice-joined',
  'voice-left',
  'user-joined',
  'user-left',
  'mic-on',
  'mic-off',
  'mic-muted',
  'speaker-muted',
  'voice-interaction',
  'error',
] as const;
export type SoundName = (typeof SOUND_NAMES)[number];

/** The categories that can be switched off in the settings, with their cues. Other cues always play. */
export const SOUND_CATEGORIES = {
  privateMessage: { label: '私信消息', cues: ['message-received'] },
  headphoneMute: { label: '耳机静音', cues: ['speaker-muted'] },
  micMute: { label: '麦克风静音', cues: ['mic-on', 'mic-off', 'mic-muted'] },
  joinChannel: { label: '进入语音频道', cues: ['voice-joined'] },
  leaveChannel: { label: '离开语音频道', cues: ['voice-left'] },
  userConnect: { label: '其他用户连接', cues: ['user-joined'] },
  userDisconnect: { label: '其他用户离开', cues: ['user-left'] },
  interactionSound: { label: '语音频道互动音效', cues: ['voice-interaction'] },
  streamerMode: { label: '开启主播模式', cues: [] },
  newUserMuted: { label: '新进入的用户被静音', cues: [] },
} as const satisfies Record<string, { label: string; cues: readonly SoundName[] }>;
export type SoundCategory = keyof typeof SOUND_CATEGORIES;
const categories = Object.keys(SOUND_CATEGORIES) as SoundCategory[];

interface SoundPrefs {
  /** In percent. */
  readonly volume: number;
  readonly categories: Readonly<Record<SoundCategory, boolean>>;
}

const KEY = 'zovo_sound_prefs';

/** Keeps the valid fields of a stored record, and uses defaults for the rest. */
function parse(stored: unknown): SoundPrefs {
  const { volume, categories: chosen } = Object(stored);
  return {
    volume: typeof volume === 'number' ? volume : 70,
    categories: Object.fromEntries(
      categories.map((name) => [name, chosen?.[name] !== false]),
    ) as SoundPrefs['categories'],
  };
}

export const soundPrefs = createStore(parse(null));
export const getSoundPrefs = soundPrefs.get;

/** Loads the current user's sound preferences. */
export const loadSoundPrefs = () => soundPrefs.set(parse(readStored(userKey(KEY))));

export const followSoundPrefs = () => onStoredElsewhere(KEY, loadSoundPrefs);

export function applySoundPrefs(prefs: SoundPrefs): void {
  soundPrefs.set(prefs);
  writeStored(userKey(KEY), prefs);
}

const players = new Map<SoundName, HTMLAudioElement>();
const lastPlayed = new Map<SoundName, number>();

/** The same cue plays at most every 120 ms, unless `force` is set. */
export function playSound(
  cue: SoundName,
  { force = false, volumeOverride }: { force?: boolean; volumeOverride?: number } = {},
): void {
  const { volume, categories: wanted } = soundPrefs.get();
  const category = categories.find((name) => (SOUND_CATEGORIES[name].cues as readonly SoundName[]).includes(cue));
  if (category && !wanted[category]) return;
  const now = Date.now();
  // A clock that was set back must not silence the cue until it has caught up.
  if (!force && Math.abs(now - (lastPlayed.get(cue) ?? 0)) < 120) return;
  lastPlayed.set(cue, now);
  const player = players.get(cue) ?? new Audio(`/sounds/${cue}.mp3`);
  players.set(cue, player);
  player.volume = clamp(volumeOverride ?? volume / 100, 0, 1);
  player.currentTime = 0;
  // Playback errors are ignored.
  player.play().catch(() => {});
}
