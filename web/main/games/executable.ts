import { access, readdir } from 'node:fs/promises';
import { join } from 'node:path';

export const exists = (path: string): Promise<boolean> =>
  access(path).then(
    () => true,
    () => false,
  );

/** Finds the game's main executable in the top level of its folder. */
export async function findExecutable(folder: string): Promise<string | undefined> {
  const entries = await readdir(folder).catch(() => []);
  const name = entries.find((entry) => entry.endsWith('.exe') && !/uninstall|setup/i.test(entry));
  return name && join(folder, name);
}
