import { app } from 'electron';
import { expect, test } from 'vitest';
import { shell } from '../shell.ts';
import { isLoginItemEnabled, migrateAutoStart } from './autostart.ts';

test.each([true, false])('an older entry, enabled: %s, becomes the login item', async (enabled) => {
  shell.isWindows = true;
  const item = { name: 'Zovo 旧版', path: 'C:\\Games\\ZOVO.exe', args: [], scope: 'user' as const, enabled };
  const other = { ...item, name: '别的', path: 'C:\\other.exe' };
  app.getLoginItemSettings().launchItems.push(item, other);
  await migrateAutoStart();
  expect(app.getLoginItemSettings().launchItems).toEqual([other]);
  expect(isLoginItemEnabled()).toBe(enabled);
  app.getLoginItemSettings().launchItems.length = 0;
  app.setLoginItemSettings({ openAtLogin: false });
});
