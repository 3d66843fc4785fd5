import { describe, expect, test } from 'vitest';
import {
  isSafePttShortcut,
  isShortcutKeyReleased,
  keyboardEventToShortcut,
  matchesKeyboardShortcut,
  resolveVoiceModeTransition,
} from './shortcuts.ts';

const press = (key: string, ...held: ('ctrl' | 'alt' | 'shift' | 'meta')[]) => ({
  key,
  ctrlKey: held.includes('ctrl'),
  altKey: held.includes('alt'),
  shiftKey: held.includes('shift'),
  metaKey: held.includes('meta'),
});

describe('voice shortcuts', () => {
  test.each([
    [press('a', 'shift', 'ctrl'), 'Ctrl+Shift+A'],
    [press(' '), 'Space'],
    [press('+', 'shift'), 'Shift+Plus'],
    [press('ArrowUp'), 'Up'],
    [press('Shift', 'shift'), ''],
    [press('F2'), 'F2'],
    [press('k', 'meta'), 'Meta+K'],
  ])('the key event %o is %s', (event, shortcut) => {
    expect(keyboardEventToShortcut(event)).toBe(shortcut);
  });

  test('a stored shortcut matches its key press, and ends when any of its keys is released', () => {
    expect(matchesKeyboardShortcut(press('F2'), ' f2 ')).toBe(true);
    expect(matchesKeyboardShortcut(press('Shift', 'shift'), '')).toBe(false);
    const ends = (key: string, shortcut: string) => isShortcutKeyReleased(press(key), shortcut);
    expect([ends('Control', 'Ctrl+Space'), ends('a', 'Ctrl+A'), ends('b', 'Ctrl+A')]).toEqual([true, true, false]);
  });

  test('push-to-talk rejects ordinary typing keys', () => {
    const asked = ['F2', 'f24', 'Pause', 'Ctrl+A', 'F25', 'A', 'Space', '', '+'];
    expect(asked.filter(isSafePttShortcut)).toEqual(['F2', 'f24', 'Pause', 'Ctrl+A']);
  });

  test('voice activity opens a closed microphone only when it is newly chosen', () => {
    const opens = (previousMode: 'voice-activity' | 'push-to-talk') =>
      resolveVoiceModeTransition({ mode: 'voice-activity', previousMode, micOn: false }).shouldForceUnmute;
    expect([opens('push-to-talk'), opens('voice-activity')]).toEqual([true, false]);
  });
});
