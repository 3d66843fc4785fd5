/*
 * Drives a signed-in desktop process with page messages and key presses, while `pass` moves the
 * stopped clock. The results are read from the messages sent to the main window and from the fake
 * registry of global shortcuts.
 */
import { describe, expect, test } from 'vitest';
import { startSignedIn, stopTime } from '../../../tests/helpers/desktop-process.ts';

stopTime();

describe('global shortcuts', () => {
  test('registers one talk key, never an ordinary key alone, and releases it 5 s after the last press', async () => {
    const { windows, say, pass, globalShortcut } = await startSignedIn();
    const sent = windows.MainWindow?.webContents.sent ?? [];
    const activate = (shortcut: string) => {
      say('MainWindow', 'ptt:activate', shortcut);
      return sent.at(-1)?.[1];
    };
    // Blank text falls back to F2.
    expect(activate(' ')).toEqual({ shortcut: 'F2', success: true });
    expect(activate('V')).toEqual({ shortcut: 'V', success: false });
    // A refused key leaves the earlier one registered.
    expect(globalShortcut.isRegistered('F2')).toBe(true);
    expect(activate('Ctrl + V')).toEqual({ shortcut: 'Ctrl + V', success: true });
    expect(globalShortcut.isRegistered('F2')).toBe(false);

    // The array is emptied in place, because `sent` must remain the one that the window adds to.
    sent.length = 0;
    // The presses come at 0, 2 and 4 s, and each restarts the timeout, so the release is due at 9
    // s. It is still missing at 8.9 s and has been sent by 9.1 s.
    for (let press = 0; press < 3; press += 1) {
      globalShortcut.press('Control+V');
      await pass(2000);
    }
    await pass(2900);
    expect(sent).toEqual(Array(3).fill(['ptt:key-down']));
    await pass(200);
    expect(sent.at(-1)).toEqual(['ptt:key-up']);
  });

  test('only the main window registers keys, and signing out unregisters them', async () => {
    const { windows, say, pass, globalShortcut } = await startSignedIn();
    say('MainWindow', 'chat:open');
    say('ChatWindow', 'ptt:activate', 'F4');
    expect(globalShortcut.isRegistered('F4')).toBe(false);

    // The microphone's shortcut is the same key under another name, so it can't be registered. The
    // speaker's must work all the same, and signing out must not take this key from its owner.
    globalShortcut.register('Super+Shift+M', () => {}); // by another program
    say('MainWindow', 'voice-shortcuts:register', { micShortcut: 'Meta+Shift+M', speakerShortcut: 'F8' });
    globalShortcut.press('F8');
    expect(windows.MainWindow?.webContents.sent.at(-1)).toEqual(['voice-shortcuts:speaker-toggle']);
    say('MainWindow', 'auth:logout');
    await pass(100);
    expect(globalShortcut.isRegistered('F8')).toBe(false);
    expect(globalShortcut.isRegistered('Super+Shift+M')).toBe(true);
  });

  test('a key that is null counts as missing', async () => {
    const { say, globalShortcut } = await startSignedIn();
    say('MainWindow', 'ptt:activate', null);
    say('MainWindow', 'voice-shortcuts:register', { micShortcut: 'F7', speakerShortcut: null });
    expect(['F2', 'F7'].map(globalShortcut.isRegistered)).toEqual([true, true]);
  });
});
