import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { app } from 'electron';

export interface SettingsFile {
  /** Whatever the file holds under the key: a person may have edited it. */
  get(key: string): unknown;
  set(key: string, value: unknown): void;
}

/** A small record of the desktop process that survives restarts. */
export function settingsFile(name: string): SettingsFile {
  const path = join(app.getPath('userData'), `${name}.json`);
  let values: Record<string, unknown> = {};
  try {
    const stored = JSON.parse(readFileSync(path, 'utf8'));
    if (typeof stored === 'object' && stored !== null) values = stored;
  } catch {
    // The first start, or a broken file: everything has a default.
  }
  return {
    get: (key) => values[key],
    set(key, value) {
      values[key] = value;
      try {
        mkdirSync(dirname(path), { recursive: true });
        // Written beside and renamed, so that a crash leaves the old file or the new one.
        writeFileSync(`${path}.new`, JSON.stringify(values, null, 2));
        renameSync(`${path}.new`, path);
      } catch (error) {
        console.error(`[main] 设置 ${name} 保存失败:`, error);
      }
    },
  };
}
