// Installs the downloaded version.
import { existsSync } from 'node:fs';
import type { AppUpdater } from 'electron-updater';
import { stopAndDisposeAccelerator } from '../acceleration/accelerator.ts';
import { quit } from '../quitting.ts';
import { shell } from '../shell.ts';
import { sleep } from '../sleep.ts';
import { startInstallerElevated } from './relaunch-watcher.ts';
import { appendUpdaterLog } from './updater-log.ts';

const STOP_LIMIT_MS = 5000;

/** Acceleration must stop before the application is replaced. */
async function stopAcceleration(): Promise<boolean> {
  try {
    const late = sleep(STOP_LIMIT_MS).then(() => false);
    if (await Promise.race([stopAndDisposeAccelerator(), late])) return true;
    appendUpdaterLog('beforeInstallHook 未确认加速器已停止，取消本次更新安装');
  } catch (error) {
    appendUpdaterLog(`beforeInstallHook failed (取消更新): ${(error as Error).message}`);
  }
  return false;
}

/** Lets the following quit proceed without a confirmation or a sign-out. */
function letInstallerQuit(launched: boolean): void {
  shell.allowClose = launched;
  shell.installerLaunched = launched;
}

/** Resolves to true when the installer has started and the application is quitting. */
export async function runElevatedInstall(client: AppUpdater, installer = ''): Promise<boolean> {
  // Don't install during a quit: the installer would relaunch the program.
  if (shell.quitting || !(await stopAcceleration()) || shell.quitting) return false;

  if (shell.isWindows && existsSync(installer)) {
    console.log('[updater] Windows 提权安装已下载更新', installer);
    // Otherwise electron-updater would start the installer again on quit, even during the UAC prompt.
    client.autoInstallOnAppQuit = false;
    if (!(await startInstallerElevated(installer))) {
      client.autoInstallOnAppQuit = true;
      appendUpdaterLog('用户拒绝 UAC 提权，更新已取消，可重试');
      return false;
    }
    letInstallerQuit(true);
    quit();
    return true;
  }

  if (shell.isWindows) {
    appendUpdaterLog(`安装包路径不可用，改用更新组件自身的退出安装: ${installer || 'null'}`);
  }
  console.log('[updater] 用户确认安装已下载更新，准备静默重启应用');
  letInstallerQuit(true);
  // electron-updater reports a failure only by an event, and then doesn't quit.
  const failed = () => letInstallerQuit(false);
  client.once('error', failed);
  client.quitAndInstall(true, true);
  client.off('error', failed);
  return shell.installerLaunched;
}
