// The games of a Steam installation, as Steam's own files list them.
import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
// @ts-expect-error The package has no types.
import { parse } from 'kvparser';
import type { InstalledGame } from '../../../bridge/payloads.ts';
import { exists, findExecutable } from './executable.ts';
import { exportUninstallTree } from './registry.ts';

/**
 * Rejects nothing for a missing installation: no Steam path means an empty list. The libraries are
 * read in parallel, and `flat` keeps their order.
 */
export async function scanSteamGames(): Promise<InstalledGame[]> {
  const steam = await getSteamInstallPath();
  if (!steam) {
    console.log('[GameScanner] 未找到 Steam 安装路径');
    return [];
  }
  console.log('[GameScanner] Steam 路径:', steam);
  const libraries = await getSteamLibraries(steam);
  console.log('[GameScanner] Steam 库数量:', libraries.length);
  const games = (await Promise.all(libraries.map(gamesOf))).flat();
  console.log('[GameScanner] Steam 扫描到', games.length, '款游戏');
  return games;
}

async function getSteamInstallPath(): Promise<string | undefined> {
  // The export lists the key itself before its subkeys, so the first record is the one with
  // SteamPath. A failed export is an empty list, which leaves `steam` undefined.
  const [steam] = await exportUninstallTree('HKCU\\Software\\Valve\\Steam');
  return steam?.get('SteamPath');
}

/**
 * Gives the library folders that exist now. A missing, unreadable or malformed list gives none,
 * and then no Steam game is found.
 */
async function getSteamLibraries(steam: string): Promise<string[]> {
  const file = join(steam, 'steamapps', 'libraryfolders.vdf');
  if (!(await exists(file))) return [];
  try {
    const { libraryfolders }: { libraryfolders: Record<string, { path?: string }> } = parse(
      await readFile(file, 'utf8'),
    );
    // `flatMap` flattens the empty array away, so entries without a path disappear.
    const paths = Object.values(libraryfolders).flatMap(({ path }) => path || []);
    const present = await Promise.all(paths.map(exists));
    // `present` has the same order as `paths`: for D:\Steam and E:\Steam with [true, false], only
    // D:\Steam stays, as when the second drive is unplugged.
    return paths.filter((_path, place) => present[place]);
  } catch (error) {
    console.error('[GameScanner] 解析 libraryfolders.vdf 失败:', error);
    return [];
  }
}

async function gamesOf(library: string): Promise<InstalledGame[]> {
  const apps = join(library, 'steamapps');
  // A library without a readable steamapps folder counts as empty, so it doesn't fail the other
  // libraries.
  const entries = await readdir(apps).catch(() => []);
  const manifests = entries.filter((name) => name.startsWith('appmanifest_') && name.endsWith('.acf'));
  console.log(`[GameScanner]   库 ${library} 发现 ${manifests.length} 个 manifest`);
  const games = await Promise.all(
    manifests.map(async (manifest): Promise<InstalledGame | undefined> => {
      const app = await parseAppManifest(join(apps, manifest));
      if (!app) return undefined;
      // The manifest gives only a folder name, which is relative to steamapps\common of the same
      // library.
      const installDir = join(apps, 'common', app.installdir);
      const executablePath = await findExecutable(installDir);
      return { name: app.name, source: 'steam', steamAppId: app.appid, installDir, executablePath };
    }),
  );
  // Drops the manifests that `parseAppManifest` rejected.
  return games.filter((game) => game !== undefined);
}

/** Undefined for a manifest that is incomplete or still being written. */
async function parseAppManifest(
  file: string,
): Promise<{ appid: string; name: string; installdir: string } | undefined> {
  try {
    // If AppState is missing, reading its fields below throws, and the catch turns that into
    // undefined just like a read or parse error.
    const { AppState } = parse(await readFile(file, 'utf8'));
    return AppState.appid && AppState.name && AppState.installdir ? AppState : undefined;
  } catch {
    return undefined;
  }
}
