// Shortcuts as text: the modifiers that are down, then one key, joined by "+" ("Ctrl+Shift+A").
import type { VoiceMode } from './voice.ts';

export { isSafePttShortcut } from '../../bridge/ptt-shortcut.ts';

type KeyPress = Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'altKey' | 'shiftKey' | 'metaKey'>;

const NAMES: Record<string, string> = {
  ' ': 'Space',
  '+': 'Plus',
  ArrowUp: 'Up',
  ArrowDown: 'Down',
  ArrowLeft: 'Left',
  ArrowRight: 'Right',
  Control: 'Ctrl',
  OS: 'Meta',
};
const NO_KEY = ['Ctrl', 'Alt', 'Shift', 'Meta', 'Dead', 'Unidentified', ''];

const nameOf = (key: string | undefined) => NAMES[key ?? ''] ?? (key?.length === 1 ? key.toUpperCase() : (key ?? ''));
const partsOf = (shortcut: string) => shortcut.split('+').map((part) => part.trim());

/** An empty string while only modifiers are down. */
export function keyboardEventToShortcut({ key, ctrlKey, altKey, shiftKey, metaKey }: KeyPress): string {
  const name = nameOf(key);
  if (NO_KEY.includes(name)) return '';
  return [ctrlKey && 'Ctrl', altKey && 'Alt', shiftKey && 'Shift', metaKey && 'Meta', name].filter(Boolean).join('+');
}

export function matchesKeyboardShortcut(event: KeyPress, shortcut: string): boolean {
  const pressed = keyboardEventToShortcut(event);
  return pressed !== '' && pressed.toLowerCase() === shortcut.trim().toLowerCase();
}

/** Releasing any of its keys ends a held shortcut. */
export function isShortcutKeyReleased({ key }: Pick<KeyboardEvent, 'key'>, shortcut: string): boolean {
  const name = nameOf(key);
  return name !== '' && partsOf(shortcut).map(nameOf).includes(name);
}

interface Transition {
  pttArmed: boolean;
  pttHeld: boolean;
  shouldForceMute: boolean;
  shouldForceUnmute: boolean;
}

export function resolveVoiceModeTransition(from: {
  mode: VoiceMode;
  previousMode: VoiceMode;
  micOn: boolean;
}): Transition {
  const { mode, previousMode, micOn } = from;
  const byKey = mode === 'push-to-talk';
  return {
    pttArmed: byKey,
    pttHeld: false,
    shouldForceMute: byKey && micOn,
    shouldForceUnmute: !byKey && previousMode !== 'voice-activity' && !micOn,
  };
}

/** Dragging the microphone's volume up from 0 opens it again. */
export const shouldAutoRestoreMicFromSlider = (slider: {
  mode: VoiceMode;
  volume: number;
  micOn: boolean;
  restoring: boolean;
}): boolean => slider.mode !== 'push-to-talk' && slider.volume > 0 && !slider.micOn && !slider.restoring;
