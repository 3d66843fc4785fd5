import { followSoundPrefs, loadSoundPrefs } from './sound.ts';
import { followVoicePrefs, loadVoicePrefs } from './voice-prefs.ts';

/** Loads the current user's preferences: at start-up, and after each login and logout. */
export function loadPreferences(): void {
  loadSoundPrefs();
  loadVoicePrefs();
}

/** The settings can also be opened in the chat window, so each window follows the other's saves. */
export function followPreferences(): void {
  followSoundPrefs();
  followVoicePrefs();
}
