/** The voice overlay's preferences, shared by all users of this machine. */
import { readStored } from '../storage.ts';
import { tellWindow } from '../window/window-events.ts';

export interface VoiceOverlayPrefs {
  enabled: boolean;
  /** "speaking" hides the overlay while no member is speaking. */
  mode: 'all' | 'speaking';
  /** The overlay accepts mouse input, so that it can be moved and resized. */
  editMode: boolean;
}

const KEY = 'zovo_voice_overlay_prefs';
const CHANGED = 'zovo:voice-overlay-prefs-changed';

export function getVoiceOverlayPrefs(): VoiceOverlayPrefs {
  const { enabled, mode, editMode } = Object(readStored(KEY));
  return { enabled: enabled !== false, mode: mode === 'speaking' ? mode : 'all', editMode: editMode === true };
}

/** Throws if storage is unavailable; nothing has changed in that case. */
export function saveVoiceOverlayPrefs(prefs: VoiceOverlayPrefs): void {
  localStorage.setItem(KEY, JSON.stringify(prefs));
  tellWindow(CHANGED, prefs);
}

/** Also fires when another window saves. */
export function subscribeVoiceOverlayPrefs(listener: (prefs: VoiceOverlayPrefs) => void): () => void {
  const heard = ({ detail }: WindowEventMap[typeof CHANGED]) => detail && listener(detail);
  const stored = ({ key }: StorageEvent) => key === KEY && listener(getVoiceOverlayPrefs());
  addEventListener(CHANGED, heard);
  addEventListener('storage', stored);
  return () => {
    removeEventListener(CHANGED, heard);
    removeEventListener('storage', stored);
  };
}
