import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { app } from 'electron';

export interface SettingsFile {
  /** The raw stored value; the file may have been edited by hand. */
  get(key: string): unknown;
  set(key: string, value: unknown): void;
}

/** A small JSON file of main-process settings. */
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
        // Write a temporary file and rename it, so that a crash leaves either the old file or the new one.
        writeFileSync(`${path}.new`, JSON.stringify(values, null, 2));
        renameSync(`${path}.new`, path);
      } catch (error) {
        console.error(`[main] 设置 ${name} 保存失败:`, error);
      }
    },
  };
}
