// The games installed on this computer, for the accelerator to match and start.
import { BrowserWindow, dialog, shell as system } from 'electron';
import { IpcChannels } from '../../../bridge/channels.ts';
import type { InstalledGame } from '../../../bridge/payloads.ts';
import { answer, MAIN_ONLY } from '../ipc.ts';
import { lifecycle, shell } from '../shell.ts';
import { exists } from './executable.ts';
import { scanRegistryGames } from './registry-games.ts';
import { scanSteamGames } from './steam-games.ts';

const FIRST_SCAN_MS = 5000;

/** The result of the last completed scan. */
let cached: InstalledGame[] = [];
let scanning = false;

/** Does nothing while a scan runs. */
async function startBackgroundScan(): Promise<void> {
  if (!shell.isWindows || scanning) return;
  scanning = true;
  console.log('[GameScanner] 开始扫描已安装游戏...');
  const started = Date.now();
  try {
    cached = await scanAll();
    console.log(`[GameScanner] 扫描完成，共 ${cached.length} 款游戏，耗时 ${Date.now() - started}ms`);
    for (const { source, name, steamAppId, executablePath = '' } of cached) {
      console.log(
        `[GameScanner]   ${source.padEnd(8)} ${name}${steamAppId ? ` (${steamAppId})` : ''} ${executablePath}`,
      );
    }
  } catch (error) {
    console.error('[GameScanner] 扫描失败:', error);
  } finally {
    scanning = false;
  }
}

/** A game found by both Steam and the registry is listed as a Steam game. */
async function scanAll(): Promise<InstalledGame[]> {
  const none = (text: string) => (error: unknown) => {
    console.error(text, error);
    return [];
  };
  const found = await Promise.all([
    scanSteamGames().catch(none('[GameScanner] Steam 扫描失败:')),
    scanRegistryGames().catch(none('[GameScanner] 注册表扫描失败:')),
  ]);
  const games = new Map<string, InstalledGame>();
  for (const game of found.flat()) {
    // Windows paths are case-insensitive.
    const key = game.executablePath?.toLowerCase() ?? `${game.source}:${game.name}`;
    if (!games.has(key)) games.set(key, game);
  }
  return [...games.values()];
}

/** Opens a URL or an existing path with its default handler; false if nothing was opened. */
async function launchGame(target: string): Promise<boolean> {
  if (!shell.isWindows) return false;
  if (/^[a-z][a-z\d+.-]*:\/\//i.test(target)) {
    return system.openExternal(target).then(
      () => true,
      () => false,
    );
  }
  return (await exists(target)) && (await system.openPath(target)) === '';
}

export function registerGameScanner(): void {
  const { GET_CACHED, REFRESH, LAUNCH, PICK_EXECUTABLE } = IpcChannels.gameScan;
  answer(GET_CACHED, () => cached);
  answer(REFRESH, async () => {
    await startBackgroundScan();
    return cached;
  });
  answer(LAUNCH, (_event, target) => launchGame(target), { ...MAIN_ONLY, refused: () => false });
  answer(PICK_EXECUTABLE, async ({ sender }) => {
    const window = BrowserWindow.fromWebContents(sender);
    if (!window) return null;
    const { canceled, filePaths } = await dialog.showOpenDialog(window, {
      title: '选择游戏可执行文件',
      properties: ['openFile'],
      filters: [
        { name: '可执行文件', extensions: ['exe', 'bat', 'cmd'] },
        { name: '所有文件', extensions: ['*'] },
      ],
    });
    return canceled ? null : (filePaths[0] ?? null);
  });
  lifecycle.once('ready', () => setTimeout(startBackgroundScan, FIRST_SCAN_MS));
}
