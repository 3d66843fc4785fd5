import { followSoundPrefs, loadSoundPrefs } from './sound.ts';
import { followVoicePrefs, loadVoicePrefs } from './voice-prefs.ts';

/** Reads what whoever is signed in now has chosen: at the start, and after each login and logout. */
export function loadPreferences(): void {
  loadSoundPrefs();
  loadVoicePrefs();
}

/** The settings open in the chat window too: for as long as it lives, each window follows what the other saves. */
export function followPreferences(): void {
  followSoundPrefs();
  followVoicePrefs();
}
