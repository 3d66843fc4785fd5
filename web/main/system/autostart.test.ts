/*
 * Checks that autostart works under a path with a space and that older entries and tasks are
 * migrated, against a fake list of login items and a mocked task tool. Each test starts on Windows
 * with no login items and with every task action failing, then allows or adds just what it needs.
 */
import { afterAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { loginItems } from '../../../standins/electron/login-items.ts';
import { shell } from '../shell.ts';
import { isLoginItemEnabled, migrateAutoStart, setLoginItem } from './autostart.ts';

const PROGRAM = 'C:\\Program Files\\Zovo\\Zovo.exe';
const { execPath } = process;

/** Mocks `schtasks`: these actions succeed and all others fail. */
const taskToolCan = (...actions: string[]) => {
  shell.runTool = async (_tool, [action = '']) => (actions.includes(action) ? '' : Promise.reject(new Error('failed')));
};

beforeEach(() => {
  vi.spyOn(console, 'log').mockReturnValue();
  // The code builds its login item from this path, so the space in it tests the quoting.
  process.execPath = PROGRAM;
  shell.isWindows = true;
  taskToolCan();
  loginItems.clear();
});
afterAll(() => {
  process.execPath = execPath;
});

describe('autostart', () => {
  test('under a path with a space reads as on, and survives the next start', async () => {
    setLoginItem(true);
    expect(isLoginItemEnabled()).toBe(true);
    await migrateAutoStart();
    expect(isLoginItemEnabled()).toBe(true);
  });

  test.each([true, false])('a legacy entry with enabled: %s is migrated to the login item', async (enabled) => {
    // The upper-case path shows that letter case doesn't matter when an entry is recognised by its
    // program's name.
    const older = { name: 'Zovo 旧版', path: PROGRAM.toUpperCase(), args: [], scope: 'user' as const, enabled };
    const other = { ...older, name: '别的', path: 'C:\\other.exe' };
    loginItems.set(older.name, older).set(other.name, other);
    await migrateAutoStart();
    expect([loginItems.has(older.name), loginItems.has(other.name)]).toEqual([false, true]);
    expect(isLoginItemEnabled()).toBe(enabled);
  });

  // In the second row the task is found but can't be deleted, so it doesn't count and autostart
  // stays off.
  test.each([
    [['/Query', '/Delete'], true],
    [['/Query'], false],
  ])('a legacy task is migrated only once it is deleted: %j', async (actions, enabled) => {
    taskToolCan(...actions);
    await migrateAutoStart();
    expect(isLoginItemEnabled()).toBe(enabled);
  });
});
