// What the desktop process and the acceleration process must agree on about the system they run on.
import { join, normalize, win32 } from 'node:path';
import { app } from 'electron';

/**
 * Whether acceleration runs here. In development ZOVO_ACCELERATION=1 lets it run on other systems too, with stand-ins
 * for the library and for the elevation; an installed application never looks at it.
 */
export const isWindows = process.platform === 'win32' || (!app.isPackaged && process.env.ZOVO_ACCELERATION === '1');

/** The normalised path of a folder, when the text is an absolute one by the rules of Windows. */
export function absoluteFolder(text: string | undefined): string | undefined {
  const folder = text?.trim() ?? '';
  return win32.isAbsolute(folder) && !folder.includes('\0') ? normalize(folder) : undefined;
}

/** The folder for the logs of the acceleration process, inside the user's local application data. */
export function resolveHelperLogDirectory(localAppData: string | undefined): string {
  const folder = absoluteFolder(localAppData);
  if (!folder) throw new Error('LOCALAPPDATA 路径无效，无法初始化 Helper 文件日志');
  return join(folder, 'Zovo', 'logs');
}
