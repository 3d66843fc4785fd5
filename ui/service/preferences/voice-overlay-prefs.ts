/** How the overlay shows who is in voice; one choice for everybody on this machine. */
import { readStored } from '../storage.ts';
import { tellWindow } from '../window/window-events.ts';

export interface VoiceOverlayPrefs {
  enabled: boolean;
  /** "speaking" hides it while nobody speaks. */
  mode: 'all' | 'speaking';
  /** It can be moved and resized, and takes the mouse for that. */
  editMode: boolean;
}

const KEY = 'zovo_voice_overlay_prefs';
const CHANGED = 'zovo:voice-overlay-prefs-changed';

export function getVoiceOverlayPrefs(): VoiceOverlayPrefs {
  const { enabled, mode, editMode } = Object(readStored(KEY));
  return { enabled: enabled !== false, mode: mode === 'speaking' ? mode : 'all', editMode: editMode === true };
}

/** Fails when the page may not store it; then nothing has changed. */
export function saveVoiceOverlayPrefs(prefs: VoiceOverlayPrefs): void {
  localStorage.setItem(KEY, JSON.stringify(prefs));
  tellWindow(CHANGED, prefs);
}

/** Also hears what another window saves. */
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
