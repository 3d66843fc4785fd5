/** The user's voice preferences: volumes, devices, shortcuts. */
import { sameParts } from '../../kit/same-parts.ts';
import { createStore } from '../../kit/store.ts';
import { onStoredElsewhere, readStored, userKey, writeStored } from '../storage.ts';

export interface VoicePrefs {
  /** In percent, like `speakerVolume`. */
  readonly micVolume: number;
  readonly speakerVolume: number;
  readonly aiDenoise: boolean;
  readonly voiceMode: 'voice-activity' | 'push-to-talk';
  readonly pttShortcut: string;
  /** Empty for the system default, like `speakerDevice`. */
  readonly micDevice: string;
  readonly speakerDevice: string;
  /** Empty for none, like `speakerShortcut`. */
  readonly micShortcut: string;
  readonly speakerShortcut: string;
}

const DEFAULTS: VoicePrefs = {
  micVolume: 100,
  speakerVolume: 100,
  aiDenoise: false,
  voiceMode: 'voice-activity',
  pttShortcut: 'F2',
  micDevice: '',
  speakerDevice: '',
  micShortcut: '',
  speakerShortcut: '',
};

const KEY = 'zovo_voice_prefs';
const VOICE_PREFS_VERSION = 4;

function parse(stored: unknown): VoicePrefs {
  const record = Object(stored);
  const known = Object.entries(DEFAULTS).map(([name, value]) => [
    name,
    typeof record[name] === typeof value ? record[name] : value,
  ]);
  const prefs: VoicePrefs = Object.fromEntries(known);
  // Up to version 1 the mode was stored without having been chosen.
  const chosen = record.version >= 2 && prefs.voiceMode === 'push-to-talk';
  return {
    ...prefs,
    voiceMode: chosen ? 'push-to-talk' : 'voice-activity',
    pttShortcut: prefs.pttShortcut.trim() || DEFAULTS.pttShortcut,
  };
}

const save = (prefs: VoicePrefs) => writeStored(userKey(KEY), { ...prefs, version: VOICE_PREFS_VERSION });

export const voicePrefs = createStore(DEFAULTS);
const loads = createStore(0);
export const getVoicePrefs = voicePrefs.get;

/** Loads the current user's voice preferences, and notifies the voice connection. */
export function loadVoicePrefs(): void {
  const stored = readStored(userKey(KEY));
  voicePrefs.set(parse(stored));
  // A record that can't be read stays as it is until the user changes something.
  if (stored !== undefined) save(voicePrefs.get());
  loads.set((count) => count + 1);
}

/** Adopts another window's save without writing it back, which could overwrite that window's next save. */
export const followVoicePrefs = () =>
  onStoredElsewhere(KEY, () => {
    const prefs = parse(readStored(userKey(KEY)));
    // A newly opened window rewrites the record; that must not undo settings made for this call only.
    if (sameParts(prefs, voicePrefs.get())) return;
    voicePrefs.set(prefs);
    loads.set((count) => count + 1);
  });

export function applyVoicePrefs(prefs: VoicePrefs): void {
  voicePrefs.set(prefs);
  save(prefs);
}

/** Calls the listener now, after a change of user and when another window saves; not after a save in this window. */
export function onVoicePrefsReloaded(listener: (prefs: VoicePrefs) => void): () => void {
  listener(voicePrefs.get());
  return loads.subscribe(() => listener(voicePrefs.get()));
}
