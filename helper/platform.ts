// Platform details shared by the main process and the acceleration process.
import { join, normalize, win32 } from 'node:path';
import { app } from 'electron';

/**
 * An acceleration library for development outside Windows, where it also enables acceleration. A packaged application
 * ignores the variable.
 */
export const developmentLibrary =
  app.isPackaged || process.platform === 'win32' ? undefined : process.env.ZOVO_ACCELERATION;

/** Whether acceleration is supported. */
export const isWindows = process.platform === 'win32' || Boolean(developmentLibrary);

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
