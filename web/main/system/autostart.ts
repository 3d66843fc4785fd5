// Autostart, as one login item of the current user. Older versions used a scheduled task and other entries, which are
// migrated here.
import { win32 } from 'node:path';
import { app } from 'electron';
import { shell } from '../shell.ts';

const LEGACY_TASK = 'ZovoAutoStart';
/** The second is the executable's name in development. */
const LEGACY_PROGRAMS = ['zovo.exe', 'electron.exe'];

/**
 * Electron parses the path as a command line and would cut it at its first space. In development the executable is the
 * bare runtime, and needs the application's path.
 */
const ownLoginItem = () => ({ path: `"${process.execPath}"`, args: app.isPackaged ? [] : [app.getAppPath()] });

export function isLoginItemEnabled(): boolean {
  const { openAtLogin, executableWillLaunchAtLogin } = app.getLoginItemSettings(ownLoginItem());
  return shell.isWindows ? openAtLogin && executableWillLaunchAtLogin : openAtLogin;
}

export function setLoginItem(enabled: boolean): void {
  app.setLoginItemSettings({ ...ownLoginItem(), openAtLogin: enabled });
}

async function runTaskTool(...args: string[]): Promise<boolean> {
  if (!shell.isWindows) return false;
  try {
    await shell.runTool('schtasks.exe', args, 5000);
    return true;
  } catch {
    return false; // usually: there is no such task
  }
}

/** Resolves to whether the task existed and was deleted. */
export async function deleteLegacyAutoStartTask(): Promise<boolean> {
  const deleted = await runTaskTool('/Delete', '/TN', LEGACY_TASK, '/F');
  if (deleted) console.log('[SystemSettings] 已删除旧版最高权限自启任务');
  return deleted;
}

/**
 * Returns whether a removed entry was enabled. Electron lists only this executable's entries, under any name; that
 * includes our current one, so the caller must write it again.
 */
export function removeLegacyRunEntries(): boolean {
  if (!shell.isWindows) return false;
  const legacy = app
    .getLoginItemSettings(ownLoginItem())
    .launchItems.filter(({ path }) => LEGACY_PROGRAMS.includes(win32.basename(path).toLowerCase()));
  for (const { name, path, args } of legacy) {
    app.setLoginItemSettings({ openAtLogin: false, enabled: false, name, path, args });
    console.log(`[SystemSettings] 已清理旧 HKCU Run 自启项: ${name} -> ${path}`);
  }
  return legacy.some(({ enabled }) => enabled !== false);
}

/** Migrates any of the three autostart mechanisms to the login item alone. */
export async function migrateAutoStart(): Promise<void> {
  if (!shell.isWindows) return;
  // A task that can't be deleted is ignored: it would switch autostart on again at every start.
  const task = (await runTaskTool('/Query', '/TN', LEGACY_TASK)) && (await deleteLegacyAutoStartTask());
  const before = isLoginItemEnabled();
  const entry = removeLegacyRunEntries();
  setLoginItem(before || task || entry);
}
