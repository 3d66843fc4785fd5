// The updater's log file, which survives the update.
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
    // A logging failure must not fail the update.
  }
}
