// What the update did, in a file that outlives the application which it replaces.
import { appendFileSync, mkdirSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { app } from 'electron';

export const updaterLogPath = (): string => join(app.getPath('userData'), 'logs', 'updater.log');

export function appendUpdaterLog(message: string): void {
  const path = updaterLogPath();
  try {
    mkdirSync(dirname(path), { recursive: true });
    appendFileSync(path, `${new Date().toISOString()} ${message}\n`);
  } catch {
    // No update fails for want of its log.
  }
}
