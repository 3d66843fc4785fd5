// Starting with the system: one login item of the current user. Older versions used a scheduled task and further
// entries, which are moved here.
import { win32 } from 'node:path';
import { app } from 'electron';
import { shell } from '../shell.ts';

const LEGACY_TASK = 'ZovoAutoStart';
/** The second is the name that a development run has. */
const LEGACY_PROGRAMS = ['zovo.exe', 'electron.exe'];

/**
 * Electron reads the path as a command line and would cut it at its first space. While developing, the program is the
 * bare runtime and must be told what to run.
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

/** Whether there was one, and it is gone now. */
export async function deleteLegacyAutoStartTask(): Promise<boolean> {
  const deleted = await runTaskTool('/Delete', '/TN', LEGACY_TASK, '/F');
  if (deleted) console.log('[SystemSettings] 已删除旧版最高权限自启任务');
  return deleted;
}

/**
 * Whether one of those removed was enabled. Electron lists the entries of this executable only, under whatever name:
 * our own is among them, and who calls this writes it anew.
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

/** Who had the application start with the system in any of the three ways keeps it, as the login item alone. */
export async function migrateAutoStart(): Promise<void> {
  if (!shell.isWindows) return;
  // A task that stays would switch autostart on again at every start.
  const task = (await runTaskTool('/Query', '/TN', LEGACY_TASK)) && (await deleteLegacyAutoStartTask());
  const before = isLoginItemEnabled();
  const entry = removeLegacyRunEntries();
  setLoginItem(before || task || entry);
}
