/*
 * Holds the rules for recording shortcuts and assigning them to the three voice fields.
 * `recordKey` turns a key press into an outcome, and `shortcutRefusal` then checks a resulting
 * shortcut against the whole form.
 */
import type { VoicePrefs } from '../../service/preferences/voice-prefs.ts';
import { isSafePttShortcut, keyboardEventToShortcut } from '../../voice/shortcuts.ts';

export const SHORTCUT_FIELDS = [
  { field: 'micShortcut', title: '麦克风开启/关闭快捷键' },
  { field: 'speakerShortcut', title: '扬声器开启/关闭快捷键' },
  { field: 'pttShortcut', title: '设置按键说话快捷键' },
] as const;
export type ShortcutField = (typeof SHORTCUT_FIELDS)[number]['field'];

/** Interprets a key press in a shortcut recorder; an empty shortcut clears the field. */
export function recordKey(
  press: Parameters<typeof keyboardEventToShortcut>[0],
  restrictUnsafe: boolean,
): 'cancel' | 'ignore' | { shortcut: string } {
  // These keys are tested before any conversion, so they keep their meaning even with modifiers
  // held and can't be recorded.
  if (press.key === 'Escape') return 'cancel';
  if (press.key === 'Backspace' || press.key === 'Delete') return { shortcut: '' };
  const shortcut = keyboardEventToShortcut(press);
  return shortcut && (!restrictUnsafe || isSafePttShortcut(shortcut)) ? { shortcut } : 'ignore';
}

/** The validation error for assigning the shortcut to the field, if any. */
export function shortcutRefusal(
  form: Pick<VoicePrefs, ShortcutField>,
  field: ShortcutField,
  shortcut: string,
): string | undefined {
  // Returning here also lets several fields be empty without counting as a clash.
  if (!shortcut) return field === 'pttShortcut' ? '按键说话快捷键不能为空' : undefined;
  // Case is ignored: with "Ctrl+M" in one field, "ctrl+m" is refused for another. The field's own
  // current value doesn't count.
  const taken = SHORTCUT_FIELDS.some(
    (other) => other.field !== field && form[other.field].toLowerCase() === shortcut.toLowerCase(),
  );
  return taken ? '该快捷键已被其他语音功能占用' : undefined;
}
