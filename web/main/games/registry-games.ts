// The games among the programs that Windows offers to uninstall.
import type { InstalledGame } from '../../../bridge/payloads.ts';
import { exists, findExecutable } from './executable.ts';
import { exportUninstallTree, type RegistryRecord } from './registry.ts';

/**
 * The second key holds the 32-bit programs on 64-bit Windows, the third those installed for the
 * current user only. A key that can't be exported yields no entries, so the others still count.
 */
const UNINSTALL_KEYS = [
  'HKLM\\SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\Uninstall',
  'HKLM\\SOFTWARE\\WOW6432Node\\Microsoft\\Windows\\CurrentVersion\\Uninstall',
  'HKCU\\SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\Uninstall',
];

/** Matched as substrings of the publisher. */
// biome-ignore format: a list to look through
const GAME_PUBLISHER_KEYWORDS = [
  'epic', 'ubisoft', 'blizzard', 'riot', 'valve', 'ea', 'electronic arts', 'activision', 'tencent', 'netease',
  'mihoyo', 'hogforth', 'square enix', 'bandai', 'nexon', 'ncsoft', 'krafton', 'pubg', 'tango', 'id software',
  'bethesda', '2k', 'take-two', 'capcom', 'sega', 'paradox', 'stadia', 'amazon games', 'xd inc', 'ti_mi', 'qworkshop',
  'perfect world', 'snail', 'shanda', 'kingsoft',
];

/** Matched as substrings of the name. */
// biome-ignore format: a list to look through
const NON_GAME_KEYWORDS = [
  'microsoft', 'google', 'python', 'node.js', 'nodejs', 'golang', 'go programming', 'git', 'visual studio code',
  'vscode', 'cursor', 'apifox', 'postman', 'wps', 'office', 'libreoffice', 'photoshop', 'adobe', 'skype', 'zoom',
  'teams', 'slack', 'discord', 'telegram', 'wechat', 'weixin', 'qq', 'tim', 'dingtalk', 'lark', 'feishu', 'kook',
  'steam', 'unity', 'unreal', 'ue4', 'ue5', 'anticheat', 'battleeye', 'eac', 'redist', 'runtime', 'driver', '360',
  'baidu', 'sogou', 'netease cloud', 'cloud music', 'antiresolve', 'zcode', 'aha', 'launcher', 'prerequisite',
  'installer', 'uninstaller',
];

const isGamePublisher = (publisher: string): boolean =>
  GAME_PUBLISHER_KEYWORDS.some((keyword) => publisher.toLowerCase().includes(keyword));
/**
 * Tested before the publisher and stronger than it: "Epic Games Launcher" from "Epic Games, Inc."
 * has a listed publisher, but 'launcher' in its name rules it out.
 */
const isNoGame = (name: string): boolean => NON_GAME_KEYWORDS.some((keyword) => name.toLowerCase().includes(keyword));

/**
 * Duplicates across the three keys stay in the result; `scanAll` merges them by executable path.
 */
export async function scanRegistryGames(): Promise<InstalledGame[]> {
  const games: InstalledGame[] = [];
  for (const key of UNINSTALL_KEYS) {
    const entries = await exportUninstallTree(key);
    console.log(`[GameScanner] 注册表 ${key} 解析到 ${entries.length} 个条目`);
    let skipped = 0;
    for (const entry of entries) {
      // The export starts with the Uninstall key itself and may hold entries without a display
      // name. They are passed over and not counted as skipped.
      const name = entry.get('DisplayName');
      if (!name) continue;
      const game = await gameOf(name, entry);
      if (game) games.push(game);
      else skipped += 1;
    }
    console.log(`[GameScanner]   命中 ${games.length} 款，跳过 ${skipped} 条`);
  }
  console.log('[GameScanner] 注册表扫描到', games.length, '款游戏');
  return games;
}

/**
 * Undefined if the entry doesn't look like a game. A DisplayIcon of "C:\Games\a.exe",0 first loses
 * the ",0" and then its quotes, which gives C:\Games\a.exe.
 */
async function gameOf(name: string, entry: RegistryRecord): Promise<InstalledGame | undefined> {
  if (isNoGame(name)) return undefined;
  // An empty publisher counts as missing, so the entry isn't measured against the publisher list.
  const publisher = entry.get('Publisher') || undefined;
  if (publisher && !isGamePublisher(publisher)) return undefined;
  // An icon index may follow the path.
  const icon = pathIn(entry.get('DisplayIcon')?.replace(/,\s*-?\d+$/, ''));
  // The first non-empty place wins, in this order; `pathIn` turns a missing value into an empty
  // string, which `find` passes over.
  const installDir = ['GameInstallPath', 'InstallLocation', 'InstallSource']
    .map((place) => pathIn(entry.get(place)))
    .find(Boolean);
  // With neither publisher, icon nor folder, nothing but the name would speak for a game.
  if (!publisher && !icon && !installDir) return undefined;

  // The install folder comes first. The icon stands in only if it is an existing .exe, since it
  // may also be an .ico or a DLL. With neither, the game is still listed, without a path.
  const executablePath =
    (installDir && (await findExecutable(installDir))) ||
    (icon && /\.exe$/i.test(icon) && (await exists(icon)) ? icon : undefined);
  return { name, source: 'registry', installDir, executablePath, publisher };
}

/** Some installers write paths in quotes. */
const pathIn = (value = ''): string => value.trim().replace(/^"(.*)"$/, '$1');
