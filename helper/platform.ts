// Platform details shared by the main process and the acceleration process.
import { join, normalize, win32 } from 'node:path';
import { app } from 'electron';

/**
 * Whether acceleration is supported. In development ZOVO_ACCELERATION=1 enables it on other systems too, with stand-ins
 * for the library and the elevation; a packaged application ignores the variable.
 */
export const isWindows = process.platform === 'win32' || (!app.isPackaged && process.env.ZOVO_ACCELERATION === '1');

/** The normalised path if the text is an absolute Windows path, otherwise undefined. */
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
