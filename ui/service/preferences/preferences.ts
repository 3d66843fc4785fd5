import { loadSoundPrefs } from './sound.ts';
import { loadVoicePrefs } from './voice-prefs.ts';

/** Reads what whoever is signed in now has chosen: at the start, and after each login and logout. */
export function loadPreferences(): void {
  loadSoundPrefs();
  loadVoicePrefs();
}
